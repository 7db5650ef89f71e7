/**
 * Lets people share an address: as a text, as a QR code, or in a payment request.
 */
import { Component, createRef } from 'react';
import { Text, View } from 'react-native';
import { copyText } from '#/app/dialogs/copy-text';
import { Navigator } from '#/app/navigation/navigator';
import { AppSizes, AppStyles } from '#/app/theme';
import { AppScreens } from '#/base/constants';
import { Localize } from '#/base/localize';
import type { Options } from '#/platform/navigation';
import { shareAddress } from '#/screens/overlays/share-address';
import type { Account } from '#/storage/models/account';
import { Button, Caption, Card, OverlayPanel, QRCode } from '#/ui/kit';
import { styles } from './styles';

interface ShareAccountOverlayProps {
  account: Account;
}

export class ShareAccountOverlay extends Component<ShareAccountOverlayProps> {
  static screenName = AppScreens.Overlay.ShareAccount;
  static options: Options = { statusBar: { visible: true, style: 'light' } };

  /**
   * Lets `createRequest` close the panel from code. It is null until the panel is mounted, hence
   * the optional call there.
   */
  private readonly panel = createRef<OverlayPanel>();
  /**
   * Read once, when the component is created. The text, the QR code and both buttons use this
   * field, so they agree on one address, but another `account` passed in later would not change
   * it.
   */
  private readonly address = this.props.account.address;

  /**
   * As an arrow property, this keeps its `this` when the button calls it.
   */
  private copy = (): void => {
    // Nothing waits for the promise. The message is translated at the press, not when the panel
    // opens.
    void copyText(this.address, Localize.t('account.publicKeyCopiedToClipboard'));
  };

  private createRequest = (): void => {
    // The navigation is handed to `close` instead of being started beside it, so the panel decides
    // when the next screen is pushed. Without a mounted panel, neither step happens.
    this.panel.current?.close(() => Navigator.push(AppScreens.Transaction.Request));
  };

  override render() {
    // The address shrinks to fit its single line, and it is selectable because the caption tells
    // people to hold it to copy.
    return (
      <OverlayPanel
        button={{ label: Localize.t('global.close') }}
        extraBottomInset
        height={AppSizes.moderateScale(570)}
        id={ShareAccountOverlay.screenName}
        ref={this.panel}
        testID="share-account-overlay"
        title={Localize.t('send.accountInfo')}
      >
        <Caption label={`${Localize.t('global.address')} (${Localize.t('global.holdToCopy')}):`} />
        <Card isOutlined style={styles.addressBox}>
          <Text adjustsFontSizeToFit numberOfLines={1} selectable style={styles.address}>
            {this.address}
          </Text>
          <View style={[AppStyles.row, AppStyles.gapExtraSml]}>
            <Button
              icon="IconShare"
              label={Localize.t('global.share')}
              light
              onPress={() => shareAddress(this.address)}
              style={AppStyles.flex1}
            />
            <Button
              icon="IconClipboard"
              label={Localize.t('global.copy')}
              light
              onPress={this.copy}
              style={AppStyles.flex1}
            />
          </View>
        </Card>
        <Caption isSection label={`${Localize.t('global.orShareQr')}:`} />
        <QRCode size={150} value={this.address} />
        <View style={styles.footer}>
          <Button label={Localize.t('global.createPaymentRequestLink')} onPress={this.createRequest} />
        </View>
      </OverlayPanel>
    );
  }
}
