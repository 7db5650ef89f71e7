/**
 * Tells that no node of the network could be reached.
 */
import { Component, createRef } from 'react';
import { Image, Text } from 'react-native';
import { AppSizes, AppStyles, StyleService } from '#/app/theme';
import { AppScreens } from '#/base/constants';
import { Localize } from '#/base/localize';
import { Button, OverlayCard, Spacer } from '#/ui/kit';

export class ConnectionIssueOverlay extends Component {
  static screenName = AppScreens.Overlay.ConnectionIssue;

  private readonly card = createRef<OverlayCard>();

  override render() {
    return (
      <OverlayCard
        footer={
          <Button
            label={Localize.t('global.close')}
            light
            onPress={() => this.card.current?.close()}
            testID="close-button"
          />
        }
        id={ConnectionIssueOverlay.screenName}
        ref={this.card}
        testID="connection-issue-overlay"
      >
        <Image source={StyleService.getImage('ImageCloudAlert')} style={styles.image} />
        <Spacer size={30} />
        <Text style={[AppStyles.h5, AppStyles.textCenterAligned]}>{Localize.t('global.looksLikeYouAreOffline')}</Text>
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
