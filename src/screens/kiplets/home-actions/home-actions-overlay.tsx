/**
 * The sheet that the middle tab opens: a few Kiplets and the scanner.
 */
import { createRef } from 'react';
import { Navigator } from '#/app/navigation/navigator';
import { AppSizes } from '#/app/theme';
import { AppScreens } from '#/base/constants';
import { Localize } from '#/base/localize';
import { afterInteractions } from '#/platform/interactions';
import type { Options } from '#/platform/navigation';
import type { KipletListing } from '#/services/backend-replies';
import { BackendService } from '#/services/backend-service';
import { openKiplet } from '#/services/kiplets/open-kiplet';
import { KipletOrigin } from '#/services/payload/origins';
import { CoreRepository } from '#/storage/repositories';
import { Button, OverlayPanel, Spacer, UnseenHeading } from '#/ui/kit';
import { Closable } from '#/ui/kit/closable';
import { KipletShortList } from './kiplet-short-list';
import { styles } from './styles';

/**
 * Both lists stay `undefined` until the reply comes, which the rows show as loading. An empty list
 * is different: it counts as loaded, and its row says that there is none.
 */
interface State {
  apps?: KipletListing[];
  featured?: KipletListing[];
}

export class HomeActionsOverlay extends Closable<{ timestamp?: number }, State> {
  static screenName = AppScreens.Overlay.HomeActions;
  static options: Options = { statusBar: { visible: true, style: 'light' }, topBar: { visible: false } };

  override state: State = {};
  /**
   * Read once when the sheet is created, so Kiplets opened from here get the account that was the
   * default at that moment.
   */
  private readonly account = CoreRepository.getDefaultAccount();
  private readonly panel = createRef<OverlayPanel>();

  override componentDidMount(): void {
    // Nobody awaits `load` here, so it has to deal with a failed request itself.
    this.untilClosed(afterInteractions(() => void this.load()));
  }

  /** If the backend doesn't answer, the placeholders stay. The scanner works without them. */
  private async load(): Promise<void> {
    // A rejection becomes `undefined`, which the next line skips, so the state stays empty and
    // both rows keep their placeholders.
    const lists = await BackendService.getKipletShortList().catch(() => undefined);
    // The reply goes into the state as it is, so its members must have the same names as those of
    // `State`.
    if (lists) this.setState(lists);
  }

  /**
   * An arrow function, because it is passed on as a prop and still needs `this`. The Kiplet opens
   * in the callback of `close`, not beside it. Without a mounted panel nothing happens at all.
   */
  private readonly open = ({ identifier, title, icon }: KipletListing): void => {
    const { account } = this;
    const origin = KipletOrigin.KIPLET_SHORT_LIST;
    this.panel.current?.close(() => void openKiplet({ identifier, title, icon, account, origin }));
  };

  private readonly scan = (): void =>
    this.panel.current?.close(() => {
      // `as const` keeps both values as literal types. Otherwise they would widen to `string`.
      const options = { modalTransitionStyle: 'coverVertical', modalPresentationStyle: 'fullScreen' } as const;
      void Navigator.showModal(AppScreens.Modal.Scan, {}, options);
    });

  override render() {
    const { apps, featured } = this.state;
    return (
      <OverlayPanel
        extraBottomInset
        height={AppSizes.scale(430)}
        id={HomeActionsOverlay.screenName}
        ref={this.panel}
        testID="home-actions-overlay"
      >
        <UnseenHeading>{Localize.t('global.actions')}</UnseenHeading>
        <KipletShortList apps={apps} onAppPress={this.open} title={Localize.t('kiplet.recentlyUsed')} />
        <Spacer />
        <KipletShortList apps={featured} onAppPress={this.open} title={Localize.t('kiplet.ourSuggestions')} />
        <Button
          contrast
          icon="IconScan"
          label={Localize.t('global.scanAQRCode')}
          onPress={this.scan}
          style={styles.scan}
          testID="scan-button"
        />
      </OverlayPanel>
    );
  }
}
