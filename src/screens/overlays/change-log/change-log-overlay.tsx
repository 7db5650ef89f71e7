/**
 * Shows what is new in a release.
 */
import { Component, createRef } from 'react';
import { AppSizes, StyleService } from '#/app/theme';
import { AppScreens } from '#/base/constants';
import { WebLinks } from '#/base/endpoints';
import { Localize } from '#/base/localize';
import type { Options } from '#/platform/navigation';
import { OverlayCard, SheetHeader, WebViewBrowser } from '#/ui/kit';

interface ChangeLogOverlayProps {
  /** The release whose changes are shown. */
  version: string;
}

/**
 * The card itself holds just the header with the close button. The release notes are a web page in
 * the card's footer, with an error message of their own if the page can't be loaded.
 */
export class ChangeLogOverlay extends Component<ChangeLogOverlayProps> {
  static screenName = AppScreens.Overlay.ChangeLog;
  static options: Options = { bottomTabs: { visible: false }, isQuestion: true };

  private readonly card = createRef<OverlayCard>();

  override render() {
    // Locale "en" and version "2.1.0" give a path that ends in "/en/?update=2.1.0". The theme
    // isn't part of the address but travels in a request header.
    const page = `${WebLinks.ChangeLogURL}/${Localize.getCurrentLocale()}/?update=${this.props.version}`;
    return (
      <OverlayCard
        darkness={0.8}
        footer={
          <WebViewBrowser
            containerStyle={styles.page}
            errorMessage={Localize.t('errors.unableToLoadChangeLogs')}
            source={{ uri: page, headers: { 'X-Kelvo-Style': StyleService.getCurrentTheme() } }}
          />
        }
        id={ChangeLogOverlay.screenName}
        ref={this.card}
        style={styles.card}
        testID="change-log-overlay"
      >
        <SheetHeader
          button={{
            label: Localize.t('global.close'),
            // Closes through the card and not through the navigator. If the card isn't mounted,
            // nothing happens.
            onPress: () => this.card.current?.close(),
            testID: 'close-change-log-button',
          }}
          title={Localize.t('global.whatsNew')}
        />
      </OverlayCard>
    );
  }
}

/**
 * The height is worked out once, when the module loads: a screen 800 high gives a card of 640.
 */
const styles = StyleService.create({
  card: { height: 0.8 * AppSizes.screen.height },
  /** The page has a margin of its own, in place of the card's. */
  page: { marginHorizontal: -AppSizes.paddingSml },
});
