/**
 * Shows what people must do before they can review the request, such as adding an account. Draws nothing if there is
 * nothing to do.
 */
import { SafeAreaView, ScrollView, Text } from 'react-native';
import { confirm } from '#/app/dialogs/questions';
import { AppSizes, AppStyles, StyleService } from '#/app/theme';
import { NetworkType } from '#/base/enums';
import { term } from '#/base/foreign-text';
import { Localize } from '#/base/localize';
import { NetworkService } from '#/ledger/network/network-service';
import { useAnnouncement } from '#/screens/components/use-announcement';
import type { Network } from '#/storage/models/network';
import { CoreRepository } from '#/storage/repositories';
import { Button, Icon, InfoMessage } from '#/ui/kit';
import { OnTint } from '#/ui/kit/on-tint';
import type { RequiredAction } from './preflight';
import { useReview } from './review-context';
import { ReviewHeader } from './review-header';

/**
 * Chooses the view by the `kind` of the action. Each view is a component of its own, so that it
 * can call the announcement hook without a condition, although this component may return early.
 */
export function PreflightStep() {
  const { session, onAddAccount } = useReview();
  const { requiredAction } = session;
  if (!requiredAction) return null;
  return (
    <SafeAreaView style={styles.page} testID="preflight-step">
      <OnTint value={true}>
        <ReviewHeader />
      </OnTint>
      <ScrollView contentContainerStyle={[AppStyles.listContent, styles.content]} style={AppStyles.stretchSelf}>
        {requiredAction.kind === 'SWITCH_NETWORK' ? (
          <SwitchNetwork {...requiredAction} />
        ) : requiredAction.kind === 'UNABLE_ACCOUNT' ? (
          <UnableAccount {...requiredAction} />
        ) : (
          <AddAccount {...reasonOf(requiredAction)} onAddAccount={onAddAccount} />
        )}
      </ScrollView>
    </SafeAreaView>
  );
}

interface Reason {
  heading: string;
  message: string;
}

/**
 * Gives the three kinds that adding an account can solve a common shape, so that one view serves
 * them. A new kind must be added to this type or get its own branch in `PreflightStep`.
 */
function reasonOf(action: Extract<RequiredAction, { kind: 'ADD_ACCOUNT' | 'FORCED_SIGNER' | 'LOST_KEY' }>): Reason {
  // The account is in the app but its key can't sign, so the heading is its label instead of the
  // message that there is no account.
  if (action.kind === 'LOST_KEY') {
    const message = Localize.t('account.masterKeyForThisAccountDisableRegularKeyNotFound');
    return { heading: action.label, message };
  }
  const heading = Localize.t('global.noAccountConfigured');
  if (action.kind === 'ADD_ACCOUNT') {
    return { heading, message: Localize.t('global.pleaseAddAccountToSignTheTransaction') };
  }
  // Puts each signer on its own line, so two possible signers give two lines. `term` is applied to
  // each address before they are joined, not to the whole list.
  const accounts = action.signers.map(term).join('\n');
  return { heading, message: Localize.t('payload.forcedSignersAccountsDoesNotExist', { accounts }) };
}

/**
 * There is no button here, unlike in the other views: adding an account doesn't help if the given
 * one can't sign.
 */
function UnableAccount({ account }: { account: string }) {
  const reason = Localize.t('payload.kipletAccountCannotSign', { account });
  useAnnouncement(reason);
  return (
    <>
      <Icon name="IconInfo" size={70} style={AppStyles.imgColorRed} />
      <InfoMessage containerStyle={AppStyles.stretchSelf} label={reason} type="neutral" />
    </>
  );
}

function AddAccount({ heading, message, onAddAccount }: Reason & { onAddAccount: () => void }) {
  // Heading and message are announced as one text, so that people who can't see the screen also
  // learn the reason and not just the title.
  useAnnouncement(`${heading} ${message}`);
  return (
    <>
      <Icon name="IconInfo" size={70} style={AppStyles.imgColorRed} />
      <Text accessibilityRole="header" style={AppStyles.h5}>
        {heading}
      </Text>
      <InfoMessage
        actionButtonIcon="IconPlus"
        actionButtonLabel={Localize.t('account.addAccount')}
        containerStyle={AppStyles.stretchSelf}
        label={message}
        onActionButtonPress={onAddAccount}
        type="neutral"
      />
    </>
  );
}

/**
 * `network` can be absent, when there is only a name to show. The advice still tells people which
 * network the request needs, but there is nothing that a button could switch to.
 */
function SwitchNetwork({ name, network }: { name: string; network?: Network }) {
  // Test networks are only offered in developer mode.
  const isOffered = network && (network.type === NetworkType.Main || CoreRepository.isDeveloperModeEnabled());
  // The reason and the advice are drawn as two texts but announced together.
  const reason = Localize.t('payload.payloadForceNetworkError');
  const advice = Localize.t('payload.pleaseSwitchToNetworkAndTryAgain', { network: name });
  useAnnouncement(`${reason} ${advice}`);
  return (
    <>
      <Icon name="ImageArrowUp" size={100} style={styles.arrow} />
      <Text style={[AppStyles.pbold, AppStyles.textCenterAligned]}>{reason}</Text>
      <Text style={[AppStyles.p, AppStyles.colorGrey, AppStyles.textCenterAligned]}>{advice}</Text>
      {isOffered ? (
        <Button
          label={Localize.t('global.switchNetwork')}
          nonBlock
          onPress={() => offerSwitch(network)}
          secondary
          testID="switch-network-button"
        />
      ) : null}
    </>
  );
}

/** Asks before it switches the network. The review then starts again by itself. */
async function offerSwitch(network: Network): Promise<void> {
  // Read before the question is asked, so `from` names the network that is selected at that
  // moment. The quotation marks set the names apart from the sentence around them.
  const names = { from: `"${NetworkService.getNetwork().name}"`, to: `"${network.name}"` };
  const isWanted = await confirm({
    title: Localize.t('global.switchNetwork'),
    message: Localize.t('settings.nodeChangeWarning', names),
    proceed: Localize.t('global.switch'),
  });
  // If people decline, nothing changes and this view stays. `offerSwitch` doesn't catch a failed
  // switch, and the button's handler returns its promise.
  if (isWanted) await NetworkService.switchNetwork(network);
}

/**
 * `flexGrow` lets short content fill the scroll view while long content can still scroll. The
 * negative `scaleX` mirrors the arrow picture from left to right.
 */
const styles = StyleService.create({
  page: { flex: 1, alignSelf: 'stretch', backgroundColor: '$tint' },
  content: { flexGrow: 1, alignItems: 'center', gap: 20, padding: AppSizes.paddingSml, paddingTop: 40 },
  arrow: { tintColor: '$grey', transform: [{ scaleX: -1 }] },
});
