/**
 * Tells people that the app can't reach any node of the network. It closes when there is a connection again.
 */
import { createRef } from 'react';
import { Image, Text, View } from 'react-native';
import { AppSizes, AppStyles, StyleService } from '#/app/theme';
import { AppScreens } from '#/base/constants';
import { listen } from '#/base/listen';
import { Localize } from '#/base/localize';
import { NetworkService } from '#/ledger/network/network-service';
import type { Options } from '#/platform/navigation';
import { Button, OverlayCard, Spacer } from '#/ui/kit';
import { Closable } from '#/ui/kit/closable';

/** Some nodes accept a connection, but end it at the first question. So the connection must last this long. */
const LASTING_MS = 2000;

export class ConnectionIssueOverlay extends Closable {
  static screenName = AppScreens.Overlay.ConnectionIssue;
  static options: Options = { isQuestion: true, overlay: { isNotice: true } };

  private readonly card = createRef<OverlayCard>();
  private timer?: ReturnType<typeof setTimeout>;

  override componentDidMount(): void {
    this.untilClosed(listen(NetworkService, 'connect', this.leaveIfItLasts), () => clearTimeout(this.timer));
    // The overlay took a moment to open, so there may be a connection already.
    if (NetworkService.isConnected()) this.leaveIfItLasts();
  }

  private readonly leaveIfItLasts = (): void => {
    clearTimeout(this.timer);
    this.timer = setTimeout(() => NetworkService.isConnected() && this.leave(), LASTING_MS);
  };

  private readonly leave = (): void => this.card.current?.close();

  private readonly tryAgain = (): void => this.card.current?.close(() => NetworkService.tryAgain());

  override render() {
    return (
      <OverlayCard
        footer={
          <View style={AppStyles.gapExtraSml}>
            <Button label={Localize.t('global.tryAgain')} onPress={this.tryAgain} testID="try-again-button" />
            <Button label={Localize.t('global.close')} light onPress={this.leave} testID="close-button" />
          </View>
        }
        id={ConnectionIssueOverlay.screenName}
        ref={this.card}
        testID="connection-issue-overlay"
      >
        <Image source={StyleService.getImage('ImageCloudAlert')} style={styles.image} />
        <Spacer size={30} />
        <Text accessibilityRole="header" style={[AppStyles.h5, AppStyles.textCenterAligned]}>
          {Localize.t('global.looksLikeYouAreOffline')}
        </Text>
        <Spacer size={5} />
        <Text style={[AppStyles.p, AppStyles.textCenterAligned]}>
          {Localize.t('global.unableToConnectToXRPLNodePleaseCheckYourConnection')}
        </Text>
        <Spacer size={30} />
      </OverlayCard>
    );
  }
}

const size = AppSizes.scale(100);

const styles = StyleService.create({ image: { width: size, height: size, resizeMode: 'contain' } });
