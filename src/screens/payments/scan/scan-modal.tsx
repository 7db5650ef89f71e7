/**
 * The scanner. It reads a code with the camera, or takes the text in the clipboard.
 */
import { Linking, SafeAreaView, Text, View } from 'react-native';
import { Toast, VibrateHapticFeedback } from '#/app/dialogs';
import { Navigator } from '#/app/navigation/navigator';
import { AppStyles } from '#/app/theme';
import { Clipboard } from '#/base/clipboard';
import { AppScreens } from '#/base/constants';
import { Localize } from '#/base/localize';
import { LoggerService } from '#/base/logger';
import { NetworkService } from '#/ledger/network/network-service';
import { onBackKey } from '#/platform/back-key';
import type { Options } from '#/platform/navigation';
import { isOnTop } from '#/platform/navigation/state';
import { QrCamera } from '#/platform/qr-camera';
import { RestartOffer } from '#/screens/components/restart-offer';
import { useAnnouncement } from '#/screens/components/use-announcement';
import { StringType } from '#/services/links/string-type';
import { CoreRepository } from '#/storage/repositories';
import { BackgroundShapes, Button, Icon, LoadingIndicator, UnseenHeading } from '#/ui/kit';
import { Closable } from '#/ui/kit/closable';
import { type ScanWishes, takeText } from './scanned-text';
import { frameSize, styles } from './styles';

/**
 * The inherited wishes go to `takeText` unchanged. Their `type` also decides whether the tip about
 * addresses is shown.
 */
export interface ScanModalProps extends ScanWishes {
  /** Called when the user closes the scanner. */
  onClose?: () => void;
}

const logger = LoggerService.createLogger('Scan');

/** Milliseconds until the scanner reads again, so that the user can take a useless code away. */
const restTime = 1000;

/**
 * Camera and clipboard both end in `take`, which handles one text at a time and leaves its meaning
 * to `takeText`. That function gets `leave`, so it can close the scanner before it opens something
 * else. If it returns `true`, the scanner reads on after a short pause.
 */
export class ScanModal extends Closable<ScanModalProps, { isBusy: boolean }> {
  static screenName = AppScreens.Modal.Scan;
  static options: Options = { statusBar: { style: 'light' } };

  /**
   * Only for the loading indicator. The lock is the field `isTaking`, because a state change may
   * take effect too late for the next camera frame.
   */
  override state = { isBusy: false };
  /** `true` while a text is being handled. It stays `true` when the text has opened something. */
  private isTaking = false;
  /** The end of the pause after a text. The camera sees the same code many times a second. */
  private restEnd = 0;
  /**
   * Makes sure that the scanner is dismissed only once, whoever asks for it first.
   */
  private hasLeft = false;

  override componentDidMount(): void {
    // The back key takes the same way as the close button, so `onClose` is called here too.
    const backKey = onBackKey(ScanModal.screenName, () => {
      void this.close();
      return true;
    });
    // The scanner can also disappear without `leave`. The flag then keeps a text that is still
    // being handled from dismissing it again.
    this.untilClosed(backKey, () => {
      this.hasLeft = true;
    });
  }

  /** Closes the scanner. Returns `false` if it was closed earlier, which can happen while a text is being handled. */
  private readonly leave = async (): Promise<boolean> => {
    if (this.hasLeft) return false;
    // Set before the wait, so that a second call during the dismissal already gets `false`.
    this.hasLeft = true;
    await Navigator.dismissModal(ScanModal.screenName);
    return true;
  };

  private readonly close = async (): Promise<void> => {
    // Stops the camera from starting a new text while the scanner goes away.
    this.isTaking = true;
    // `onClose` runs only if this call did the closing. When `takeText` has closed the scanner to
    // open something, it isn't called.
    if (await this.leave()) this.props.onClose?.();
  };

  private async take(text: string, isPasted: boolean): Promise<void> {
    // The check and the lock have no wait between them, so two texts can't both get through.
    if (!text || this.isTaking) return;
    this.isTaking = true;
    this.setState({ isBusy: true });
    // The result is inverted: `true` means read on and releases the lock, `false` means that the
    // text has led somewhere and keeps it.
    this.isTaking = !(await takeText(this.props, { text, isPasted, leave: this.leave }));
    this.setState({ isBusy: false });
    // Counted from the end of the handling, not from the scan. If a dialog is answered at 5000,
    // the camera is ignored until 6000.
    this.restEnd = performance.now() + restTime;
  }

  private readonly onBarcodes = ({ barcodes }: { barcodes: { data: string }[] }): void => {
    // The camera keeps delivering codes while a text is handled, during the pause and when another
    // screen covers the scanner. This comes before the vibration, or the phone would buzz with
    // each frame.
    if (this.isTaking || performance.now() < this.restEnd || !isOnTop(ScanModal.screenName)) return;
    if (CoreRepository.getSettings().hapticFeedback) VibrateHapticFeedback('impactLight');
    // If several codes are in view, only the first counts. Without one, `take` gets an empty text
    // and returns at once.
    void this.take(barcodes[0]?.data ?? '', false);
  };

  /**
   * Pasting is deliberate, so the pause after a text doesn't apply to it. The lock in `take` still
   * does.
   */
  private readonly paste = async (): Promise<void> => {
    try {
      const text = await Clipboard.getString();
      if (text) void this.take(text, true);
      else Toast(Localize.t('scan.invalidClipboardDateTryNewOneOrTryAgain'));
    } catch (failure) {
      logger.warn('The clipboard was not read', failure);
      Toast(Localize.t('global.noAccessToClipboard'));
    }
  };

  /**
   * The footer stands outside `QrCamera`, so pasting and closing don't depend on the camera or its
   * permission. The frame on the screen ignores touches.
   */
  override render() {
    return (
      <View style={styles.page} testID="scan-modal">
        <QrCamera
          aim={frameSize}
          notAuthorizedView={<NoCamera />}
          notLoadedView={({ obstacle }) =>
            obstacle === 'unreachable' ? (
              <Text role="alert" style={styles.failure}>
                {Localize.t('errors.unableToLoadScreen')}
              </Text>
            ) : (
              <View style={styles.restart}>
                <RestartOffer obstacle={obstacle} />
              </View>
            )
          }
          onBarcodes={this.onBarcodes}
          permission={{
            title: Localize.t('global.permissionToUseCamera'),
            message: Localize.t('global.weNeedYourPermissionToUseYourCamera'),
            ok: Localize.t('global.ok'),
            cancel: Localize.t('global.cancel'),
          }}
          style={styles.camera}
        >
          <View pointerEvents="none" style={styles.frame}>
            {(['topLeft', 'topRight', 'bottomLeft', 'bottomRight'] as const).map((corner) => (
              <View key={corner} style={[styles.corner, styles[corner]]} />
            ))}
          </View>
          {this.props.type === StringType.XrplDestination ? (
            <Text style={styles.tip}>
              {Localize.t('scan.pleaseScanAccountAddress', { nativeAsset: NetworkService.getNativeAsset() })}
            </Text>
          ) : null}
        </QrCamera>
        <UnseenHeading>{Localize.t('global.scan')}</UnseenHeading>
        <SafeAreaView style={styles.footer}>
          <Button
            icon="IconClipboard"
            label={Localize.t('scan.importFromClipboard')}
            onPress={this.paste}
            testID="clipboard-button"
          />
          <Button
            icon="IconX"
            label={Localize.t('global.close')}
            onPress={this.close}
            style={styles.closeButton}
            testID="close-button"
            textStyle={styles.closeText}
            iconStyle={styles.closeIcon}
          />
        </SafeAreaView>
        {this.state.isBusy ? <LoadingIndicator color="light" size="large" style={styles.waiting} /> : null}
      </View>
    );
  }
}

/**
 * A component of its own, because the announcement is a hook, which the class can't use. The
 * button leads to the system settings, where a refused permission can be granted later.
 */
function NoCamera() {
  useAnnouncement(Localize.t('global.needPermissionToAccessCamera'));
  return (
    <BackgroundShapes style={styles.refused}>
      <Icon name="IconCamera" size={100} style={AppStyles.imgColorGrey} />
      <Text style={[AppStyles.h5, AppStyles.textCenterAligned]}>
        {Localize.t('global.needPermissionToAccessCamera')}
      </Text>
      <Text style={[AppStyles.p, AppStyles.textCenterAligned]}>
        {Localize.t('global.pleaseApproveCameraPermission')}
      </Text>
      <Button label={Localize.t('global.approvePermissions')} onPress={() => Linking.openSettings()} />
    </BackgroundShapes>
  );
}
