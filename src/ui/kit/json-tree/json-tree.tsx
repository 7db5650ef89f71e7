/**
 * A JSON value as an indented tree. Objects and arrays open and close by a press.
 */
import { useState } from 'react';
import { Text, View } from 'react-native';
import { Icon } from '#/ui/kit/icon/icon';
import { TouchableDebounce } from '#/ui/kit/touchable-debounce/touchable-debounce';
import { styles } from './styles';

export interface JsonTreeProps {
  data: unknown;
  /** The key or index that leads here; the root has none. */
  propertyName?: string;
  /** The root is at 0. */
  level?: number;
  /** Another node follows. */
  comma?: boolean;
}

/** Below the root, what has more entries begins closed. */
const ENTRIES_SHOWN = 2;
/** So does what lies deeper: a request may nest a thousand levels, which no page survives. */
const LEVELS_SHOWN = 10;

export function JsonTree({ data, propertyName, level = 0, comma }: JsonTreeProps) {
  const isBranch = typeof data === 'object' && data !== null;
  const entries = isBranch ? Object.entries(data) : [];
  const [isCollapsed, setIsCollapsed] = useState(
    (level > 0 && entries.length > ENTRIES_SHOWN) || level >= LEVELS_SHOWN,
  );
  const [open, close] = Array.isArray(data) ? '[]' : '{}';
  const name = propertyName ? <Text style={styles.name}>{`${propertyName}: `}</Text> : null;

  const content = isBranch ? (
    <>
      <TouchableDebounce
        accessibilityLabel={propertyName || 'JSON'}
        activeOpacity={1}
        aria-expanded={!isCollapsed}
        onPress={() => setIsCollapsed(!isCollapsed)}
        style={styles.row}
      >
        <Icon
          name={isCollapsed ? 'IconPlus' : 'IconMinus'}
          size={10}
          style={[styles.mark, isCollapsed ? styles.markClosed : styles.markOpen]}
        />
        {name}
        <Text style={styles.value}>{isCollapsed ? `${open}...${close}` : open}</Text>
      </TouchableDebounce>
      {isCollapsed ? null : (
        <>
          {entries.map(([key, value], index) => (
            <JsonTree key={key} comma={index < entries.length - 1} data={value} level={level + 1} propertyName={key} />
          ))}
          <Text style={styles.value}>
            {close}
            {comma ? <Text style={styles.name}>,</Text> : null}
          </Text>
        </>
      )}
    </>
  ) : (
    <Text selectable style={styles.value}>
      {name}
      <Scalar value={data} />
      {comma ? <Text style={styles.name}>,</Text> : null}
    </Text>
  );

  return (
    <View style={styles.node}>
      {level > 0 ? <View style={styles.guide} /> : null}
      <View style={[styles.content, { paddingLeft: level * 5 }]}>{content}</View>
    </View>
  );
}

function Scalar({ value }: { value: unknown }) {
  switch (typeof value) {
    case 'string':
      return <Text style={styles.string}>{`"${value}"`}</Text>;
    case 'number':
      return <Text style={styles.number}>{value}</Text>;
    case 'boolean':
      return <Text style={styles.boolean}>{String(value)}</Text>;
    default:
      return <Text>{String(value)}</Text>;
  }
}
