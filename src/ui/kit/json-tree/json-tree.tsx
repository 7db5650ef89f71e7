/**
 * A JSON value as an indented tree. Objects and arrays open and close by a press.
 */
import { useState } from 'react';
import { Text, View } from 'react-native';
import { readable } from '#/base/foreign-text';
import { Icon } from '#/ui/kit/icon/icon';
import { TouchableDebounce } from '#/ui/kit/touchable-debounce/touchable-debounce';
import { isProgram, WholeText } from '#/ui/kit/whole-text/whole-text';
import { styles } from './styles';

export interface JsonTreeProps {
  data: unknown;
  /** The key or index that leads here; the root has none. */
  propertyName?: string;
  /** The root is at 0. */
  level?: number;
  /** Another node follows. */
  comma?: boolean;
  /** All of it begins open, whatever its size. */
  isOpen?: boolean;
}

/** Below the root, what has more entries begins closed. */
const ENTRIES_SHOWN = 2;
/** So does what lies deeper: a request may nest a thousand levels, which no page survives. No ledger takes a hundred. */
const LEVELS_SHOWN = 10;
const LEVELS_OPEN = 100;
/** What lies deeper isn't moved in any further: it would leave the screen. */
const LEVELS_INDENTED = 12;

export function JsonTree({ data, propertyName, level = 0, comma, isOpen = false }: JsonTreeProps) {
  const isBranch = typeof data === 'object' && data !== null;
  const entries = isBranch ? Object.entries(data) : [];
  const [isCollapsed, setIsCollapsed] = useState(
    isOpen ? level >= LEVELS_OPEN : (level > 0 && entries.length > ENTRIES_SHOWN) || level >= LEVELS_SHOWN,
  );
  const isIndented = level > 0 && level <= LEVELS_INDENTED;
  const [open, close] = Array.isArray(data) ? '[]' : '{}';
  const name = propertyName ? <Text style={styles.name}>{`${readable(propertyName)}: `}</Text> : null;

  const content = isBranch ? (
    <>
      <TouchableDebounce
        accessibilityLabel={readable(propertyName || 'JSON')}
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
            <JsonTree
              key={key}
              comma={index < entries.length - 1}
              data={value}
              isOpen={isOpen}
              level={level + 1}
              propertyName={key}
            />
          ))}
          <Text style={styles.value}>
            {close}
            {comma ? <Text style={styles.name}>,</Text> : null}
          </Text>
        </>
      )}
    </>
  ) : isProgram(data) ? (
    <>
      {name}
      <WholeText style={[styles.value, styles.string]}>{data}</WholeText>
    </>
  ) : (
    <Text selectable style={styles.value}>
      {name}
      <Scalar value={data} />
      {comma ? <Text style={styles.name}>,</Text> : null}
    </Text>
  );

  return (
    <View style={styles.node} testID={level === 0 ? 'json-tree' : undefined}>
      {isIndented ? <View style={styles.guide} /> : null}
      <View style={[styles.content, isIndented && styles.indented]}>{content}</View>
    </View>
  );
}

function Scalar({ value }: { value: unknown }) {
  switch (typeof value) {
    case 'string':
      return <Text style={styles.string}>{`"${readable(value)}"`}</Text>;
    case 'number':
      return <Text style={styles.number}>{value}</Text>;
    case 'boolean':
      return <Text style={styles.boolean}>{String(value)}</Text>;
    default:
      return <Text>{String(value)}</Text>;
  }
}
