/**
 * Checks the chosen recipient before the next screen opens. People are asked about every reason not to pay.
 */
import { Toast } from '#/app/dialogs';
import { AppScreens } from '#/base/constants';
import { Localize } from '#/base/localize';
import { LoggerService } from '#/base/logger';
import type { AmountValue } from '#/ledger/model/fields';
import { enterTag } from '#/screens/payments/enter-destination-tag/enter-tag';
import { type Concern, type ConcernName, findFacts, nextConcern } from '#/services/payments/concerns';
import { type AccountAdvisory, ResolverService } from '#/services/resolver-service';
import type { DestinationSearch, Recipient } from './destination-search';

interface RecipientCheck {
  search: DestinationSearch;
  /** `undefined` when only a recipient is chosen. */
  amount?: AmountValue;
  /** The reasons about which people aren't asked. */
  accepted?: ConcernName[];
  /** Called when the user has accepted all reasons against the recipient, or there were none. */
  onAccepted: (recipient: Recipient, advisory: AccountAdvisory, accepted: ConcernName[]) => void;
}

const logger = LoggerService.createLogger('CheckRecipient');

export async function checkRecipient({ search, amount, accepted = [], onAccepted }: RecipientCheck): Promise<void> {
  const recipient = search.destination;
  if (!recipient || search.isLoading) return;
  const isCurrent = () => search.destination === recipient;
  const payment = { ...recipient, amount };
  const facts = await search.whileLoading(() => findFacts(payment)).catch((failure) => logger.warn('facts', failure));
  // People may have searched for another recipient meanwhile, or left the screen.
  if (!isCurrent()) return;
  if (!facts) return Toast(Localize.t('send.unableGetRecipientAccountInfoPleaseTryAgain'));

  const settled = [...accepted];
  const accept = async (payee: Recipient) => {
    const named = await nameAgain(payee);
    if (isCurrent()) onAccepted(named, facts.advisory, settled);
  };
  for (;;) {
    const concern = nextConcern(payment, facts, settled);
    const isInDoubt = recipient.doubtfulTag !== undefined && !settled.includes('TAG_REQUIRED');
    if (concern?.name === 'TAG_REQUIRED' || (!concern && isInDoubt)) {
      const { doubtfulTag: _, ...given } = recipient;
      return enterTag(search, recipient, concern ? 'next' : 'ask', (tag) => accept({ ...given, tag }));
    }
    if (!concern) return accept(recipient);
    const isAccepted = await askAbout(search, concern, recipient);
    if (!isCurrent() || isAccepted === undefined) return;
    if (!isAccepted) {
      const isScam = concern.name === 'PROBABLE_SCAM' || concern.name === 'CONFIRMED_SCAM';
      return isScam ? search.resetResult() : search.clearDestination();
    }
    settled.push(concern.name);
  }
}

/**
 * Names the recipient again, because another tag may mean another contact, and the check may have found out that the
 * address needs a tag. Names by others belong to the address, whatever the tag.
 */
async function nameAgain(recipient: Recipient): Promise<Recipient> {
  const { address, tag, name } = recipient;
  if (tag === undefined) return recipient;
  const own = await ResolverService.getAccountName(address, tag, true);
  if (own.name) return { ...recipient, name: own.name, source: own.source, kycApproved: undefined };
  const untagged = await ResolverService.getAccountName(address, undefined, true);
  return untagged.name === name ? { ...recipient, name: '', source: undefined } : recipient;
}

/**
 * Returns `true` when the user wants to go on in spite of the concern, and `undefined` when the lock or a link has
 * closed the question.
 */
export function askAbout(
  search: DestinationSearch,
  { name, type, text, isFinal }: Concern,
  { address }: Recipient,
): Promise<boolean | undefined> {
  if (name === 'CONFIRMED_SCAM') {
    return search.ask(AppScreens.Overlay.FlaggedDestination, (answer: (isAccepted: boolean) => void) => ({
      destination: address,
      onContinue: () => answer(true),
      onDismissed: () => answer(false),
    }));
  }
  // People usually create an account on purpose, so the button that continues stands out.
  const isUsual = name === 'AMOUNT_CREATE_ACCOUNT';
  const label = Localize.t(type === 'error' ? 'global.ok' : 'global.back');
  return search.ask(AppScreens.Overlay.Alert, (answer: (isAccepted: boolean) => void) => {
    const back = { text: label, light: isUsual, onPress: () => answer(false) };
    const proceed = { text: Localize.t('global.continue'), light: !isUsual, onPress: () => answer(true) };
    return { type, text, buttons: isFinal ? [back] : [back, proceed] };
  });
}
