/**
 * Shows how the backend's list of networks differs from the stored one, and replaces the stored one if people agree.
 */
import { createRef } from 'react';
import { ScrollView, Text, View } from 'react-native';
import { tellOutcome } from '#/app/dialogs';
import { Navigator } from '#/app/navigation/navigator';
import { AppSizes, AppStyles, StyleService } from '#/app/theme';
import { AppScreens } from '#/base/constants';
import { describeFailure } from '#/base/failure';
import { Localize } from '#/base/localize';
import { needed } from '#/base/within';
import { onBackKey } from '#/platform/back-key';
import { afterInteractions } from '#/platform/interactions';
import { Navigation } from '#/platform/navigation';
import { BackendService } from '#/services/backend-service';
import { NetworkRepository } from '#/storage/repositories';
import type { NetworkChanges, NetworkRails } from '#/storage/repositories/network-repository';
import { AnimatedDialog, Button, LoadingIndicator, SheetHeader } from '#/ui/kit';
import { Closable } from '#/ui/kit/closable';
import { NetworkChangesBlock } from './network-changes-block';
import { refusalOf } from './refusal';

interface NetworkRailsSyncOverlayProps {
  /** `changes` is empty if the stored list was up to date. */
  onSuccessSync?: (changes: NetworkChanges) => void;
  /**
   * Called after the error has been told, whether fetching failed, the changes were refused or
   * applying them failed. Closing the dialog by itself doesn't call it.
   */
  onError?: () => void;
}

interface State {
  /** `undefined` until the backend has answered. */
  found?: { rails: NetworkRails; changes: NetworkChanges };
  /**
   * Stays `true` after a failure, because the dialog closes then and can't be used for another
   * attempt.
   */
  isApplying: boolean;
}

/**
 * Fetches the networks once it has mounted, shows the differences and waits for people to apply
 * them. Each way out goes through `close`, which starts the animation; `onDismiss` then removes
 * the overlay and runs what was left in `after`.
 */
export class NetworkRailsSyncOverlay extends Closable<NetworkRailsSyncOverlayProps, State> {
  static screenName = AppScreens.Overlay.NetworkRailsSync;

  override state: State = { isApplying: false };
  private readonly dialog = createRef<AnimatedDialog>();
  /** Aborts when people leave the page that has opened the dialog. */
  private readonly stay = Navigation.untilLeft(AppScreens.Settings.Network.List);
  /** Called when the dialog has closed. */
  private after?: () => void;
  /**
   * A plain field rather than state, because it has to be true at once for the next caller and
   * nothing on screen depends on it. It never goes back to `false`.
   */
  private isClosing = false;

  override componentDidMount(): void {
    // Returning `true` marks the key as handled, so it doesn't also act on the page below. While
    // changes are being applied the key does nothing.
    const backKey = onBackKey(NetworkRailsSyncOverlay.screenName, () => {
      if (!this.state.isApplying) this.close();
      return true;
    });
    this.untilClosed(backKey, afterInteractions(this.fetchChanges));
  }

  private fetchChanges = async (): Promise<void> => {
    try {
      const rails = await needed(BackendService.getNetworkRails());
      const changes = NetworkRepository.getNetworkChanges(rails);
      // People have closed the dialog while it was loading, so there is nothing left to show and
      // `onSuccessSync` isn't called. A failure, in contrast, is still told through `fail`.
      if (this.isClosing) return;
      // No differences means that there is nothing to agree to, so the dialog closes on its own
      // and reports success with the empty changes.
      if (Object.keys(changes).length === 0) this.close(() => this.props.onSuccessSync?.(changes));
      else this.setState({ found: { rails, changes } });
    } catch (failure) {
      this.fail(failure);
    }
  };

  private applyRailChanges = async (): Promise<void> => {
    const { found } = this.state;
    if (!found) return;
    this.setState({ isApplying: true });
    try {
      // Checked when people press the button and not when the changes arrive, so it is the network
      // in use at that moment that counts. It has to come before the repository is changed.
      const refusal = refusalOf(found.changes);
      // Thrown so that a refusal takes the same way as a failed update: the `catch` closes the
      // dialog and tells the reason.
      if (refusal) throw new Error(refusal);
      await NetworkRepository.applyNetworkChanges(found.rails, found.changes);
      this.end(() => this.props.onSuccessSync?.(found.changes));
    } catch (failure) {
      this.fail(failure);
    }
  };

  /**
   * Leaves the telling to `end`, so the message comes after the dialog has gone. `stay` goes with
   * it because the message belongs to the page that opened the dialog.
   */
  private fail(failure: unknown): void {
    this.end(() => {
      tellOutcome(this.stay, Localize.t('global.error'), describeFailure(failure));
      this.props.onError?.();
    });
  }

  /** Tells people the result, even if they have closed the dialog meanwhile. */
  private end(tell: () => void): void {
    // Once closing has begun, `close` would ignore a new callback, so the result is told directly.
    if (this.isClosing) tell();
    else this.close(tell);
  }

  /**
   * Only the first call counts. A second one, such as another press on the button, would otherwise
   * replace `after` and lose the result that is waiting there.
   */
  private close(after?: () => void): void {
    if (this.isClosing) return;
    this.isClosing = true;
    // Has to be set before `dismiss`, since `onDismiss` reads it when the animation is over.
    this.after = after;
    this.dialog.current?.dismiss();
  }

  /**
   * Waits until the overlay has been removed, so that a message or a callback doesn't run
   * underneath it.
   */
  private onDismiss = async (): Promise<void> => {
    await Navigator.dismissOverlay(NetworkRailsSyncOverlay.screenName);
    this.after?.();
  };

  override render() {
    const { found, isApplying } = this.state;
    return (
      <AnimatedDialog
        containerStyle={styles.dialog}
        height={AppSizes.heightPercentageToDP(found ? 70 : 50)}
        onDismiss={this.onDismiss}
        ref={this.dialog}
      >
        <SheetHeader
          button={{ label: Localize.t('global.close'), onPress: () => this.close() }}
          title={Localize.t('settings.networkUpdates')}
        />
        {found ? (
          <>
            <ScrollView contentContainerStyle={styles.list} testID="network-changes">
              {Object.entries(found.changes).map(([key, changes]) => (
                <NetworkChangesBlock changes={changes} key={key} network={found.rails[key] ?? storedNetwork(key)} />
              ))}
            </ScrollView>
            <Button
              isLoading={isApplying}
              label={Localize.t('global.apply')}
              onPress={this.applyRailChanges}
              testID="apply-button"
            />
          </>
        ) : (
          <View style={styles.loading}>
            <LoadingIndicator size="large" />
            <Text style={AppStyles.pbold}>{`${Localize.t('global.loading')}...`}</Text>
          </View>
        )}
      </AnimatedDialog>
    );
  }
}

/**
 * For networks that the backend no longer lists: they are missing from `found.rails`, but their
 * name and colour are still stored.
 */
const storedNetwork = (key: string) => NetworkRepository.findOne({ key });

const styles = StyleService.create({
  dialog: { alignItems: 'stretch', padding: 20 },
  list: { gap: 20, paddingBottom: 20 },
  loading: { flex: 1, alignItems: 'center', justifyContent: 'center', gap: 10 },
});
