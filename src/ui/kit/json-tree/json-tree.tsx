/**
 * Shows a JSON value as an indented tree. A press opens or closes an object or a list.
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
  /** The key or the index of this value. The root has none. */
  propertyName?: string;
  /** 0 for the root. */
  level?: number;
  /** `true` if another value follows. */
  comma?: boolean;
  /** Opens everything at the start, whatever its size. */
  isOpen?: boolean;
}

/** Objects and lists with more entries are closed at the start. The root is always open. */
const ENTRIES_SHOWN = 2;
/**
 * Deeper levels are closed at the start, and so are levels below `LEVELS_OPEN` when everything else is open. A request
 * may have a thousand levels, and no page could draw them. No ledger accepts a hundred.
 */
const LEVELS_SHOWN = 10;
const LEVELS_OPEN = 100;
/** Deeper levels aren't indented any further, because they would leave the screen. */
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
