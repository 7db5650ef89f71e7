/**
 * Lists the nodes of each network, and marks the default one.
 */
import { SectionList, Text, View } from 'react-native';
import { AppSizes, AppStyles } from '#/app/theme';
import { NetworkDot } from '#/screens/components/network-dot/network-dot';
import type { Node } from '#/storage/models/node';
import { TouchableDebounce } from '#/ui/kit';
import { styles } from './styles';

interface NodeSection {
  /** The name of the network. */
  title: string;
  color: string;
  /**
   * Compared with the rows by endpoint alone. If it is missing, no row is marked.
   */
  defaultNode?: Pick<Node, 'endpoint'>;
  /**
   * With a single node there is nothing to choose, so its row is a plain button without a ring.
   */
  data: readonly Node[];
}

interface NodeListProps {
  dataSource: NodeSection[];
  /**
   * Called for the default node, too. Without it, the rows are shown but have no press handler.
   */
  onItemPress?: (node: Node) => void;
}

/**
 * Used for the first render and for each later batch, so a list of up to 50 items is complete at
 * once.
 */
const batch = 50;

/**
 * The keys contain the index, so an endpoint that occurs twice in a section still gives two
 * different keys.
 */
export function NodeList({ dataSource, onItemPress }: NodeListProps) {
  return (
    <SectionList
      contentContainerStyle={AppStyles.listContent}
      initialNumToRender={batch}
      keyExtractor={({ endpoint }, index) => `${endpoint}${index}`}
      maxToRenderPerBatch={batch}
      renderItem={({ item, section }) => (
        <NodeListItem
          isDefault={item.endpoint === section.defaultNode?.endpoint}
          item={item}
          onPress={onItemPress}
          selectable={section.data.length > 1}
        />
      )}
      renderSectionHeader={({ section }) => (
        <View style={styles.header}>
          <NetworkDot color={section.color} size={AppSizes.scale(13)} />
          <Text numberOfLines={1} style={[AppStyles.pbold, AppStyles.flexShrink1]}>
            {section.title}
          </Text>
        </View>
      )}
      sections={dataSource}
      stickySectionHeadersEnabled={false}
    />
  );
}

interface NodeListItemProps {
  item: Node;
  /**
   * Decides the ring and the checked state, but both appear only if the row is `selectable`.
   */
  isDefault: boolean;
  /** `true` if the network has other nodes, too. */
  selectable: boolean;
  onPress?: (node: Node) => void;
}

function NodeListItem({ item, isDefault, selectable, onPress }: NodeListItemProps) {
  // The background and the text colour need both conditions. Of three nodes, the default one is
  // highlighted and has the thick ring, while the other two have thin rings. A lone default node
  // looks like any unmarked row.
  const isMarked = isDefault && selectable;
  return (
    <TouchableDebounce
      activeOpacity={0.8}
      aria-checked={selectable ? isDefault : undefined}
      onPress={onPress && (() => onPress(item))}
      role={selectable ? 'radio' : 'button'}
      style={[styles.row, isMarked && styles.rowMarked]}
      testID={`node-${item.endpoint}`}
    >
      <Text numberOfLines={1} style={[styles.endpoint, isMarked && styles.endpointMarked]}>
        {item.endpoint}
      </Text>
      {selectable ? <View style={[styles.ring, isDefault && styles.ringMarked]} /> : null}
    </TouchableDebounce>
  );
}
