/**
 * The commands of the card SDK, carried out on simulated cards.
 */
import { dialogs } from '#/platform/dialogs';
import type { CodeKind, SimulatedCard } from './card';
import { type Held, holdCard } from './card-sheet';
import { cardsAtHand, putBack } from './drawer';
import type { CardSdk } from './index';

interface Session {
  /** A derivation path. Cards that derive keys also return the key for this path. */
  path?: string;
  /**
   * Every command hands its signal to `holdCard`, so `stopSession` can end one that still waits
   * for a card.
   */
  ended: AbortController;
}

/**
 * A command reads it once at its start, so one already under way keeps its own path and signal
 * when this changes.
 */
let session: Session | undefined;

interface Need {
  cardId?: string;
  isOnlyRead?: boolean;
  newCode?: CodeKind;
}

/** Asks for a card, runs a command on it, and stores the card with its changes. */
async function withCard<Result>(need: Need, command: (held: Held, path?: string) => Result): Promise<Result> {
  if (!session) throw new Error('There is no card session.');
  const { path, ended } = session;
  const held = await holdCard({ ...need, cards: cardsAtHand(), ended: ended.signal });
  // If the command throws, for example because the card holds a wallet already, `putBack` is
  // skipped. The stored card then stays as it was, because `cardsAtHand` restores a new object
  // from the stored text each time.
  const result = command(held, path);
  await putBack(held.card);
  dialogs.toast('Done. You can take the card away.');
  return result;
}

const change = ({ cardId }: { cardId: string }, command: (card: SimulatedCard) => void) =>
  withCard({ cardId }, ({ card }) => command(card));

/**
 * The code comes from `holdCard`, not from the caller. The card refuses a kind that its model
 * doesn't take.
 */
const setCode = ({ cardId }: { cardId: string }, newCode: CodeKind) =>
  withCard({ cardId, newCode }, ({ card, code }) => card.setCode(newCode, code));

export const reader: Omit<CardSdk, 'getNFCStatus'> = {
  async startSession({ defaultDerivationPaths }) {
    session = { path: defaultDerivationPaths, ended: new AbortController() };
  },
  async stopSession() {
    session?.ended.abort();
    session = undefined;
  },
  // A card with a passcode needs no code for this, but one with an access code still does.
  scanCard: ({ cardId }) => withCard({ cardId, isOnlyRead: true }, ({ card }, path) => card.read(path)),
  createWallet: ({ cardId, curve }) =>
    withCard({ cardId }, ({ card }, path) => ({ wallet: card.createWallet(curve, path) })),
  // Signs with the path of this call. The session's path only matters for reading and for creating
  // a wallet.
  sign: ({ cardId, walletPublicKey, hashes, derivationPath }) =>
    withCard({ cardId }, ({ card }) => ({ signatures: card.sign(walletPublicKey, hashes, derivationPath) })),
  purgeWallet: (options) => change(options, (card) => card.purgeWallet(options.walletPublicKey)),
  resetUserCodes: (options) => change(options, (card) => card.resetCodes()),
  setAccessCode: (options) => setCode(options, 'access code'),
  setPasscode: (options) => setCode(options, 'passcode'),
};
