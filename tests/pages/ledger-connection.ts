/**
 * The wallet without its screens, for tests in this page and in Node.
 */
import { NavigationService, RootType } from '#/app/navigation/navigation-service';
import { Navigator } from '#/app/navigation/navigator';
import { settings } from '#/base/settings';
import { AccountLib } from '#/ledger/account';
import { type SignableTransaction, TransactionFactory } from '#/ledger/model/factory';
import type { SigningResult } from '#/ledger/model/sign';
import { LedgerService } from '#/ledger/network/ledger-service';
import { NetworkService } from '#/ledger/network/network-service';
import { disk } from '#/platform/disk';
import type { Network } from '#/storage/models/network';
import { CoreRepository, NetworkRepository } from '#/storage/repositories';
import { openTestStorage } from '#/storage/testing';

/** Replaces the screen of the vault by a function that signs without asking. */
function signInVault(seed: string) {
  const key = AccountLib.derive.familySeed(seed);
  const account = { address: key.address as string, publicKey: key.keypair.publicKey as string };
  // This stays in place for later calls too, whatever overlay they name. Each `sign` installs it
  // again, so the key is the one of the latest seed.
  Navigator.showOverlay = async (_, ...[vault]) => {
    const { transaction, onSign } = vault as {
      transaction: SignableTransaction;
      onSign(result: SigningResult): void;
    };
    // The signature covers `JsonForSigning` as it is on the next line, so the fields must be
    // filled in first.
    transaction.populateFields();
    const signed = AccountLib.sign(transaction.JsonForSigning, key, NetworkService.getNetworkDefinitions());
    onSign({ ...signed, signers: undefined, signerPubKey: account.publicKey, signMethod: 'PIN' });
    return true;
  };
  return account;
}

/**
 * `sign` sets this, and `submit` and `verify` use it. They fail before the first `sign`, and
 * afterwards refer to the latest payment.
 */
let payment: SignableTransaction;

export const wallet = {
  /** Starts the wallet with the ledger at `address` instead of the usual one. */
  async start(address: string) {
    // Only the origin is exchanged. The path of each node stays in the URL, and `node` reads it
    // from there to tell the nodes apart.
    const usual = new URL(settings.customNodeProxy).origin;
    class Redirected extends WebSocket {
      constructor(url: string) {
        super(url.replace(usual, address));
      }
    }
    // This has to come before `initialize`, because sockets that are already open would keep the
    // usual address.
    Object.assign(globalThis, { WebSocket: Redirected });
    await openTestStorage();
    await NetworkService.initialize(CoreRepository.getSettings());
    NavigationService.emit('setRoot', RootType.DefaultRoot);
  },

  async stop() {
    NetworkService.destroyConnection();
  },

  async switchNetwork(key: string) {
    await NetworkService.switchNetwork(NetworkRepository.findOne({ key }) as Network);
  },

  /** Returns the path of the node to which the wallet is connected. */
  async node() {
    // Without a connection, the empty object makes `server` undefined, and the result is undefined
    // instead of an error.
    const { server } = NetworkService.connection ?? {};
    return NetworkService.isConnected() && server?.uri ? new URL(server.uri).pathname : undefined;
  },

  async network() {
    const { OwnerReserve } = NetworkService.getNetworkReserve();
    const hasURITokens = NetworkService.getNetwork().isFeatureEnabled('URIToken');
    return { OwnerReserve, hasURITokens, hasDefinitions: Boolean(NetworkService.getNetwork().definitionsString) };
  },

  balance: (address: string) => LedgerService.getAccountAvailableBalance(address),

  async sign(seed: string, Destination: string) {
    const account = signInVault(seed);
    const draft = TransactionFactory.getTransaction({ TransactionType: 'Payment', Destination, Amount: '1000000' });
    // The draft was made without an `Account`, so the fee is asked for a copy that has one.
    const priced = { ...draft.JsonForSigning, Account: account.address };
    const { availableFees } = await NetworkService.getAvailableNetworkFee(priced);
    // The first fee offered is taken, and set before `acceptedCopy`, since the copy is what gets
    // signed.
    draft._tx.Fee = availableFees[0]?.value;
    payment = draft.acceptedCopy();
    await payment.sign(account);
  },

  submit: () => payment.submit(),

  // `FinalResult` is read only after `verify` has finished. `lost` is the `DEC` side of the
  // balance change.
  async verify() {
    await payment.verify();
    return { ...payment.FinalResult, lost: payment.BalanceChange().DEC };
  },
};

// Node has no `document`. Tests there import `wallet` and call `start` themselves. In a page, the
// title changes last, when `wallet` can be reached.
if (typeof document !== 'undefined') {
  await disk.open();
  Object.assign(globalThis, { wallet });
  document.title = 'Ready';
}
