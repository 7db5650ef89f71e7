/**
 * Shown after a transaction was signed, until the app knows its result.
 */
import { Text, View } from 'react-native';
import { AppSizes, AppStyles, StyleService } from '#/app/theme';
import { Localize } from '#/base/localize';
import { NetworkService } from '#/ledger/network/network-service';
import { Icon, LoadingIndicator } from '#/ui/kit';

/** `isVerifying` is `true` when a node has the transaction, and the app waits for the next ledgers. */
export function SubmittingView({ isVerifying }: { isVerifying: boolean }) {
  const network = NetworkService.getNetwork().name;
  return (
    <View style={[AppStyles.container, styles.page]} testID="submitting-view">
      <View style={styles.picture}>
        <Icon name="IconSend" size={200} style={styles.icon} />
      </View>
      <View style={styles.status}>
        {/* Only this part is announced, because screen readers read the heading together with the screen. */}
        <View aria-live="polite">
          {isVerifying ? (
            <View style={styles.sent}>
              <Text style={[AppStyles.p, AppStyles.bold, AppStyles.colorGreen]}>{Localize.t('send.sent')}</Text>
              <Icon name="IconCheck" size={20} style={AppStyles.imgColorGreen} />
            </View>
          ) : null}
        </View>
        <Text accessibilityRole="header" style={AppStyles.h5}>
          {Localize.t(isVerifying ? 'send.verifying' : 'send.sending')}
        </Text>
      </View>
      <View style={styles.explanation}>
        <LoadingIndicator size="large" />
        <Text style={[AppStyles.p, AppStyles.textCenterAligned]}>
          {Localize.t('send.submittingToLedger', { network })}
        </Text>
        <Text style={[AppStyles.subtext, AppStyles.colorGrey, AppStyles.textCenterAligned]}>
          {Localize.t('global.thisMayTakeFewSeconds')}
        </Text>
      </View>
    </View>
  );
}

const styles = StyleService.create({
  page: { justifyContent: 'space-evenly', paddingHorizontal: AppSizes.paddingSml },
  picture: { justifyContent: 'center' },
  icon: { tintColor: '$grey', opacity: 0.5 },
  status: { alignItems: 'center', justifyContent: 'flex-end', gap: 5, minHeight: 60 },
  sent: { flexDirection: 'row', alignItems: 'center', gap: 5 },
  explanation: { alignItems: 'center', gap: 10 },
});
