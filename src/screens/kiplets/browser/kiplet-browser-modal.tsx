/**
 * Shows the page of a Kiplet. The header above it belongs to the wallet, so that people always know where they are and
 * how to close the page.
 */
import { createRef } from 'react';
import { SafeAreaView, View } from 'react-native';
import { Navigator } from '#/app/navigation/navigator';
import { AppStyles } from '#/app/theme';
import { AppConfig, AppScreens } from '#/base/constants';
import { onBackKey } from '#/platform/back-key';
import { InertView } from '#/platform/inert-view';
import { afterInteractions } from '#/platform/interactions';
import type { Options } from '#/platform/navigation';
import { Gate } from '#/screens/kiplets/gate';
import type { KipletOpening } from '#/screens/kiplets/launch';
import { KipletSession } from '#/screens/kiplets/session';
import { shareKiplet } from '#/screens/kiplets/share-kiplet';
import type { Account } from '#/storage/models/account';
import { WebView } from '#/ui/kit';
import { Closable } from '#/ui/kit/closable';
import { AlternativeHeader, type AlternativeHeaderContent } from './alternative-header';
import { KipletBrowserHeader } from './kiplet-browser-header';
import { KipletErrorView, LoadingView, NoAccountView, OtherNetworkView } from './states';
import { styles } from './styles';

interface KipletBrowserModalProps extends KipletOpening {
  identifier: string;
  /** `title` and `icon` are shown until the backend sends the real ones. */
  title?: string;
  icon?: string;
  /** The default account if this is missing. */
  account?: Account;
  /** `true` if people can't change the account or the network. */
  noSwitching?: boolean;
  /** Only used for the maker's own Kiplets, which look like screens of the wallet. */
  altHeader?: AlternativeHeaderContent;
}

/**
 * Typed as plain strings, so that `includes` accepts the identifier of whichever Kiplet is shown.
 */
const ownKiplets: string[] = Object.values(AppConfig.kipletIdentifiers);

export class KipletBrowserModal extends Closable<KipletBrowserModalProps> {
  static screenName = AppScreens.Modal.KipletBrowser;
  static options: Options = { bottomTabs: { visible: false } };

  /**
   * Field initializers run after the constructor of the base class, so `this.props` is already set
   * here. They run once: a later change of the identifier or the account in the props doesn't
   * reach the session this way.
   */
  private readonly session = new KipletSession(
    { identifier: this.props.identifier, title: this.props.title, icon: this.props.icon },
    this.props.account,
    this.props,
  );
  /**
   * Must stay below `session`, because fields are initialized from top to bottom and the gate
   * takes the session.
   */
  private readonly gate = new Gate(this.session);
  private readonly webView = createRef<WebView>();

  /**
   * The session keeps its state outside React, so each change has to force a render. Both
   * listeners are added before the launch is scheduled, so that they don't miss its first events.
   */
  override componentDidMount(): void {
    this.session.on('change', () => this.forceUpdate());
    // The ref is empty while no page is mounted, for example when a notice has replaced it. A
    // message that comes then is dropped.
    this.session.on('message', (text) => this.webView.current?.postMessage(text));
    // These functions undo what this screen has set up: the handler of the back key, a launch that
    // is still waiting, the gate and the session. Whatever else is started here needs its
    // counterpart in this list.
    this.untilClosed(
      onBackKey(KipletBrowserModal.screenName, () => true),
      afterInteractions(this.session.launchApp),
      () => this.gate.close(),
      () => this.session.close(),
    );
  }

  /**
   * Stays in this browser: the session goes to the donation Kiplet and passes on the current one
   * as the recipient. If Kiplet K is open and the amount is 5, the donation page gets
   * `destination` K and `amount` 5. The identifier is read at the press, so it is that of the
   * Kiplet shown then.
   */
  private readonly donate = (amount?: number): void => {
    const destination = this.session.kiplet.identifier;
    this.session.navigateTo({ kiplet: AppConfig.kipletIdentifiers.kipletDonation, destination, amount });
  };

  private readonly showInfo = (): void => {
    const { kiplet } = this.session;
    const { identifier, icon } = kiplet;
    void Navigator.showOverlay(AppScreens.Overlay.KipletInfo, {
      identifier,
      icon,
      title: this.session.shownTitle,
      displayButtonTypes: ['DONATION', 'SHARE'],
      onDonationPress: this.donate,
      onSharePress: () => shareKiplet(kiplet),
    });
  };

  /**
   * Returns the promise of the dismissal, because `addAccount` has to wait for it.
   */
  private readonly close = () => Navigator.dismissModal(KipletBrowserModal.screenName);

  /**
   * The new screen is pushed after the browser has been dismissed. If the dismissal fails, nothing
   * is pushed.
   */
  private readonly addAccount = async (): Promise<void> => {
    await this.close();
    await Navigator.push(AppScreens.Account.Add);
  };

  override render() {
    return (
      <SafeAreaView style={styles.page} testID="kiplet-browser-modal">
        {this.renderHeader()}
        <View style={styles.content}>{this.renderContent()}</View>
      </SafeAreaView>
    );
  }

  /**
   * The check uses the identifier from the session, not the one in the props, because the session
   * can navigate to another Kiplet while `altHeader` stays the same. It runs at each render, so a
   * Kiplet that isn't in the list gets the usual header.
   */
  private renderHeader() {
    const { altHeader, noSwitching = false } = this.props;
    const { session } = this;
    // Other Kiplets must not look like the wallet or hide the close button.
    if (altHeader && ownKiplets.includes(session.kiplet.identifier)) {
      return <AlternativeHeader {...altHeader} onNavigate={session.navigateTo} />;
    }
    return (
      <KipletBrowserHeader
        account={session.account}
        icon={session.kiplet.icon}
        noSwitching={noSwitching}
        onAccountChange={(account) => session.changeAccount(account)}
        onClosePress={this.close}
        onInfoPress={this.showInfo}
        title={session.kiplet.title}
      />
    );
  }

  /**
   * The order of the checks decides what people see when several things are wrong: first a missing
   * account, then a network that isn't supported, then a failure. The page comes last.
   */
  private renderContent() {
    const { session } = this;
    const { page, phase } = session;
    // Covers both a missing account and an account object that is no longer valid.
    if (!session.account?.isValid()) return <NoAccountView onAddAccount={this.addAccount} />;
    const notice = session.isSupported ? null : <OtherNetworkView networks={session.kiplet.networks ?? []} />;
    // Here the notice takes the place of the page, which is unmounted. If the session follows
    // networks, the page stays mounted below the notice instead, inert and covered, so it keeps
    // its state while people change the network.
    if (notice && !session.followsNetworks) return notice;
    // A retry is the same call as the first launch after mounting.
    if (phase === 'failed') return <KipletErrorView message={session.failure} onRetry={session.launchApp} />;
    // The page has to be mounted while it loads, since its own events report the progress to the
    // session. The loading view therefore lies on top of it until the phase is `ready`.
    // `page.launch` is the key, so a launch with another value gets a fresh `WebView` instead of
    // the old one with a new source.
    return (
      <>
        <InertView isInert={notice !== null} style={AppStyles.flex1}>
          {page ? (
            <WebView
              key={page.launch}
              onError={({ nativeEvent }) => session.failLoad(nativeEvent.description)}
              onLoadEnd={session.endLoad}
              onLoadStart={session.startDocument}
              onMessage={({ nativeEvent }) => this.gate.receive(nativeEvent.data)}
              ref={this.webView}
              source={page.source}
              startInLoadingState
              style={styles.webView}
              testID="kiplet-page"
              title={session.shownTitle}
              userAgent={page.userAgent}
            />
          ) : null}
          {phase === 'ready' ? null : (
            <LoadingView isSlow={session.isSlow} kiplet={session.kiplet} onForceShow={session.setAppReady} />
          )}
        </InertView>
        {notice && <View style={styles.cover}>{notice}</View>}
      </>
    );
  }
}
