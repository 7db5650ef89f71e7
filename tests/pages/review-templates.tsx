/**
 * Runs beside the app, and shows what people read before they sign, for any request. `window.review` opens a request,
 * and returns what would be signed.
 */
import { useState } from 'react';
import { ScrollView, Text, View } from 'react-native';
import { AppStyles, StyleService } from '#/app/theme';
import type { SignableTransaction } from '#/ledger/model/factory';
import { LedgerService } from '#/ledger/network/ledger-service';
import { NetworkService } from '#/ledger/network/network-service';
import { disk } from '#/platform/disk';
import { Navigation } from '#/platform/navigation';
import { ReviewTemplates } from '#/screens/review/templates';
import { examples, people, requestOf } from '#/screens/review/templates/testing';
import { Payload } from '#/services/payload/payload';
import type { Account } from '#/storage/models/account';
import type { Network } from '#/storage/models/network';
import { AccountRepository, CoreRepository, NetworkRepository } from '#/storage/repositories';
import { SwipeButton } from '#/ui/kit';
import { passcode } from '../support/new-user';
import { register } from './wallet';

type Request = { type: string; json: Record<string, unknown> };
type Options = { pathfinding?: boolean; multisign?: boolean };

/** The service that answers each question. */
const questions = {
  getLedgerEntry: LedgerService,
  getTransaction: LedgerService,
  getAccountTransferRate: LedgerService,
  getFilteredAccountLine: LedgerService,
  getAvailableNetworkFee: NetworkService,
};

const id = 'app.Review';
let shown: { transaction: SignableTransaction; isReady: boolean; serviceFee: number };

function Review({ request, options }: { request: Request; options: Options }) {
  const [payload] = useState(() =>
    Payload.fromList({
      payload: { tx_type: request.type, request_json: request.json },
      meta: { uuid: '1', submit: true, ...options },
      application: { name: 'A shop' },
    }),
  );
  const [transaction] = useState(() => payload.getTransaction());
  const [isReady, setReady] = useState(true);
  const [serviceFee, setServiceFee] = useState(0);
  const [, setStamp] = useState({});
  const [source] = useState(() => AccountRepository.findOne({ address: people.signer }) as Account);
  shown = { transaction, isReady, serviceFee };
  const [preferSource] = useState(() => (address: string) => {
    transaction.Account ??= address;
  });
  const forceRender = () => setStamp({});
  const props = { source, transaction, payload, setReady, setServiceFee, preferSource, forceRender };
  return (
    <ScrollView
      contentContainerStyle={AppStyles.paddingSml}
      style={{ backgroundColor: StyleService.value('$background') }}
    >
      <Text style={[AppStyles.h5, AppStyles.paddingBottomSml]}>{request.type}</Text>
      <View testID="templates">
        <ReviewTemplates {...props} />
      </View>
      <SwipeButton isDisabled={!isReady} label="Slide to accept" onSwipeSuccess={() => {}} />
    </ScrollView>
  );
}

export const review = {
  names: Object.keys(examples),
  requestOf,

  /** Makes a wallet with an account that the sandbox's ledger knows. */
  async makeWallet(settings: object = {}): Promise<void> {
    const key = await CoreRepository.setPasscode(passcode);
    const account = { address: people.signer, label: 'Everyday', publicKey: 'ED', order: 0 };
    await AccountRepository.add({ ...account, accessLevel: 'Full', encryptionLevel: 'Passcode' }, 'secret', key);
    const lastUnlockedTimestamp = Math.floor(Date.now() / 1000);
    CoreRepository.saveSettings({
      initialized: true,
      lastUnlockedTimestamp,
      minutesAutoLock: 1000,
      account: AccountRepository.findOne({ address: people.signer }),
      ...settings,
    });
    await register();
    await disk.settled();
  },

  /** `true` when the ledger's details of the account have arrived. */
  isUpToDate: () => Number(AccountRepository.findOne({ address: people.signer })?.balance) > 0,

  showExample: (name: string): Promise<void> => review.show(requestOf(name)),

  /** Shows a request in place of the one before. */
  async show(request: Request, options: Options = {}): Promise<void> {
    await Navigation.dismissModal(id).catch(() => {});
    Navigation.registerComponent(id, () => Review);
    const component = { name: id, id, passProps: { request, options } };
    await Navigation.showModal({ stack: { id, children: [{ component }] } });
  },

  /** Holds back the ledger's answers to a question until `releaseAnswers` is called. `loseAnswers` makes them fail. */
  holdAnswers(question: keyof typeof questions): void {
    const service: object = questions[question];
    const ask = Object(service)[question].bind(service) as (...values: unknown[]) => Promise<unknown>;
    let gate = new Promise<void>((release, lose) => {
      review.releaseAnswers = () => {
        release();
        // After `loseAnswers`, `release` has no effect any more, and later questions would still fail.
        gate = Promise.resolve();
      };
      review.loseAnswers = () => lose(new Error('The answer is lost.'));
    });
    gate.catch(() => {});
    Object.assign(service, { [question]: (...values: unknown[]) => gate.then(() => ask(...values)) });
  },
  releaseAnswers: () => {},
  loseAnswers: () => {},

  switchTo(key: string): Promise<unknown> {
    return NetworkService.switchNetwork(NetworkRepository.findOne({ key }) as Network);
  },

  /** Returns what the user would accept with a slide at this moment. */
  now: () => ({
    json: JSON.parse(JSON.stringify(shown.transaction.JsonForSigning)),
    isReady: shown.isReady,
    serviceFee: shown.serviceFee,
  }),
};

Object.assign(window, { review });
