/**
 * Lets people choose which list the home screen shows.
 */
import { Component, createRef } from 'react';
import { View } from 'react-native';
import { AppStyles, StyleService } from '#/app/theme';
import { AppScreens } from '#/base/constants';
import { Localize } from '#/base/localize';
import { Button, OverlayCard, SheetHeader } from '#/ui/kit';
import { ASSETS_CATEGORY } from './assets-category';

interface SwitchAssetCategoryOverlayProps {
  /**
   * Decides which button is marked. The overlay keeps no copy of it, so a press moves the mark
   * only if the parent passes another value.
   */
  selected: ASSETS_CATEGORY;
  /** Called before the overlay closes, even if the category was selected already. */
  onSelect?: (category: ASSETS_CATEGORY) => void;
}

/**
 * Pairs each category with the key of its label. The order here is the order of the buttons, and
 * `as const` keeps the exact types that `choose` and the translation need.
 */
const choices = [
  [ASSETS_CATEGORY.Tokens, 'global.assets'],
  [ASSETS_CATEGORY.NFTs, 'global.nfts'],
] as const;

export class SwitchAssetCategoryOverlay extends Component<SwitchAssetCategoryOverlayProps> {
  static screenName = AppScreens.Overlay.SwitchAssetCategory;

  private readonly card = createRef<OverlayCard>();

  private choose(category: ASSETS_CATEGORY): void {
    this.props.onSelect?.(category);
    // Closing doesn't depend on `onSelect`, which may be missing.
    this.card.current?.close();
  }

  override render() {
    return (
      <OverlayCard id={SwitchAssetCategoryOverlay.screenName} ref={this.card} testID="switch-asset-category-overlay">
        <SheetHeader
          button={{
            icon: 'IconX',
            accessibilityLabel: Localize.t('global.close'),
            // Closes without calling `onSelect`, so the category stays as it was.
            onPress: () => this.card.current?.close(),
          }}
          title={Localize.t('global.select')}
        />
        <View style={[AppStyles.stretchSelf, AppStyles.gapExtraSml]}>
          {choices.map(([category, label]) => (
            <Button
              aria-selected={category === this.props.selected}
              key={category}
              label={Localize.t(label)}
              light
              onPress={() => this.choose(category)}
              style={category === this.props.selected && styles.selected}
              testID={`category-${category}`}
            />
          ))}
        </View>
      </OverlayCard>
    );
  }
}

/**
 * Applied to the selected button only. The others get `false`, which React Native ignores as a
 * style. `render` can use this constant although it stands below the class, because rendering
 * starts after the module has loaded.
 */
const styles = StyleService.create({ selected: { borderColor: '$blueInk', borderWidth: 2 } });
