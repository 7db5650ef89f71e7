/**
 * The heading of the list of tokens, with the button that adds a token or saves the new order.
 */
import { Localize } from '#/base/localize';
import { CategoryTitle } from '#/screens/home/category-title';
import { Button } from '#/ui/kit';
import { styles } from './styles';

interface ListHeaderProps {
  /**
   * Takes precedence over `showTokenAddButton`: while it is `true`, the save button appears and
   * the add button doesn't.
   */
  reorderEnabled: boolean;
  showTokenAddButton: boolean;
  onReorderSavePress: () => void;
  onTokenAddPress: () => void;
  onTitlePress: () => void;
}

/**
 * Shows one button at most, and only the heading when both flags are `false`. It keeps no state of
 * its own. A press on save just calls `onReorderSavePress`, and the button stays until the parent
 * passes `reorderEnabled` as `false`.
 */
export function ListHeader({ reorderEnabled, showTokenAddButton, ...props }: ListHeaderProps) {
  return (
    <CategoryTitle onPress={props.onTitlePress} title={Localize.t('global.assets')}>
      {reorderEnabled ? (
        <Button
          icon="IconCheck"
          iconSize={19}
          label={Localize.t('global.save')}
          onPress={props.onReorderSavePress}
          roundedSmallBlock
          testID="reorder-save-button"
        />
      ) : null}
      {showTokenAddButton && !reorderEnabled ? (
        <Button
          icon="IconPlus"
          iconSize={19}
          label={Localize.t('home.addAsset')}
          light
          onPress={props.onTokenAddPress}
          roundedSmallBlock
          style={styles.addButton}
          testID="add-token-button"
        />
      ) : null}
    </CategoryTitle>
  );
}
