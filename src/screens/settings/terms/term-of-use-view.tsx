/**
 * The terms of use. People can always read them in the settings. If the terms have changed, they cover the app until
 * people have accepted them.
 */
import { Navigator } from '#/app/navigation/navigator';
import { AppScreens } from '#/base/constants';
import { Localize } from '#/base/localize';
import { LoggerService } from '#/base/logger';
import { onBackKey } from '#/platform/back-key';
import type { Options } from '#/platform/navigation';
import { Frame } from '#/screens/components/frame';
import { TermsPage } from '#/screens/components/terms-page';
import { ProfileRepository } from '#/storage/repositories';
import { Button, Footer } from '#/ui/kit';
import { Closable } from '#/ui/kit/closable';

interface TermOfUseProps {
  /** `true` if the terms cover the app. There is no back button then. */
  asModal?: boolean;
}

interface State {
  /** The version of the terms on the page, if people haven't accepted it yet. */
  newVersion?: number;
  isTOSLoaded: boolean;
  isLate: boolean;
}

const logger = LoggerService.createLogger('TermOfUse');

/** The milliseconds after which people can close the terms even if the page hasn't loaded. */
const PATIENCE = 10_000;

export class TermOfUseView extends Closable<TermOfUseProps, State> {
  static screenName = AppScreens.Settings.TermOfUse;
  static options: Options = { bottomTabs: { visible: false } };

  override state: State = { isTOSLoaded: false, isLate: false };

  override componentDidMount(): void {
    if (!this.props.asModal) return;
    this.untilClosed(onBackKey(TermOfUseView.screenName, () => true));
    setTimeout(() => this.setState({ isLate: true }), PATIENCE);
  }

  private onVersion = (version: number): void => {
    const { signedTOSVersion = 0 } = ProfileRepository.getProfile() ?? {};
    this.setState({ newVersion: signedTOSVersion < version ? version : undefined });
  };

  private onAgreementPress = (): void => {
    ProfileRepository.saveProfile({ signedTOSVersion: this.state.newVersion, signedTOSDate: new Date() }).catch(
      (failure) => logger.error('The agreement was not kept', failure),
    );
    this.leave();
  };

  private leave = (): void => {
    void (this.props.asModal ? Navigator.dismissModal(TermOfUseView.screenName) : Navigator.pop());
  };

  override render() {
    const { asModal } = this.props;
    return (
      <Frame isModal={asModal} testID="term-of-use-view" title={Localize.t('settings.termsAndConditions')}>
        <TermsPage onLoad={(isTOSLoaded) => this.setState({ isTOSLoaded })} onVersion={this.onVersion} />
        {this.renderFooter()}
      </Frame>
    );
  }

  /**
   * If the page has no new terms or can't be loaded, people can close it, so that they aren't locked out of their
   * wallet. The backend then asks again later.
   */
  private renderFooter() {
    const { newVersion, isTOSLoaded, isLate } = this.state;
    if (newVersion !== undefined) {
      return (
        <Footer safeArea>
          <Button
            isDisabled={!isTOSLoaded}
            label={Localize.t('global.confirm')}
            onPress={this.onAgreementPress}
            testID="confirm-button"
          />
        </Footer>
      );
    }
    if (!this.props.asModal || !(isTOSLoaded || isLate)) return null;
    return (
      <Footer safeArea>
        <Button label={Localize.t('global.close')} light onPress={this.leave} testID="close-button" />
      </Footer>
    );
  }
}
