/**
 * Runs beside the app, and shows the components that several screens use. `window.parts` opens the pages with them.
 */
import { type ReactNode, useRef, useState } from 'react';
import { ScrollView, Text, View } from 'react-native';
import { Navigator } from '#/app/navigation/navigator';
import { AppStyles, StyleService } from '#/app/theme';
import { NetworkService } from '#/ledger/network/network-service';
import { Navigation } from '#/platform/navigation';
import { AccountElement } from '#/screens/components/account-element/account-element';
import { AccountPicker } from '#/screens/components/account-picker/account-picker';
import { AccountSwitchElement } from '#/screens/components/account-switch-element/account-switch-element';
import { CurrencyElement } from '#/screens/components/currency-element/currency-element';
import type { HeldAsset } from '#/screens/components/currency-item/currency-item';
import { CurrencyPicker } from '#/screens/components/currency-picker/currency-picker';
import { FeePicker } from '#/screens/components/fee-picker/fee-picker';
import { NetworkLabel } from '#/screens/components/network-label/network-label';
import { NetworkSwitchButton } from '#/screens/components/network-switch-button/network-switch-button';
import { NodeList } from '#/screens/components/node-list/node-list';
import { SecretNumberInput } from '#/screens/components/secret-number-input/secret-number-input';
import { ServiceFee } from '#/screens/components/service-fee/service-fee';
import { TokenAvatar, TokenIcon } from '#/screens/components/token-avatar/token-avatar';
import { useAnswer } from '#/screens/components/use-answer';
import { askForAccountKey } from '#/screens/overlays/account-key';
import type { Account } from '#/storage/models/account';
import type { Network } from '#/storage/models/network';
import { AccountRepository, CoreRepository, NetworkRepository } from '#/storage/repositories';
import { makeWallet, register } from './wallet';

const accountOf = (address: string) => AccountRepository.findOne({ address }) as Account;
/**
 * The account is read again at each call, so a render after a switch of accounts gets the new one.
 */
const shownAccount = () => CoreRepository.getDefaultAccount() as Account;

function Accounts() {
  // React calls the function once, when the page mounts. Afterwards `account` changes only through
  // the picker, while `lines` follows the default account at each render.
  const [account, setAccount] = useState(shownAccount);
  // The copy is a plain array, and empty when the account has no lines, so the code below can map
  // and slice it.
  const lines = [...(shownAccount().lines ?? [])];
  const [asset, setAsset] = useState<HeldAsset>('XRP');
  const [participant, setParticipant] = useState({ address: 'rvYAfWj5gh67oV6fW32ZzP3Aw4Eubs59B', tag: 12 });
  // A press moves from tag 12 to tag 0 at the picked account. Zero is a valid tag although it is
  // falsy, so this shows whether the element tells it from a missing tag.
  const next = () => setParticipant({ address: account.address, tag: 0 });
  return (
    <>
      <View style={[AppStyles.row, AppStyles.gapExtraSml]}>
        <NetworkSwitchButton />
        <NetworkSwitchButton developerMode showChevronIcon />
      </View>
      <NetworkLabel type="both" />
      <AccountSwitchElement account={shownAccount()} noPadding showAddAccountButton />
      <AccountPicker accounts={AccountRepository.getAccounts()} onSelect={setAccount} selectedItem={account} />
      <CurrencyPicker account={account} currencies={['XRP', ...lines]} onSelect={setAsset} selectedItem={asset} />
      <AccountPicker />
      <AccountElement
        {...participant}
        onPress={next}
        visibleElements={{ avatar: true, tag: true, source: true, menu: true }}
      />
      <AccountElement
        address="rDTXLQ7ZKZVKz33zJbHjgVShjsBnqMBhmN"
        info={{ address: '', name: 'A vouched for and very, very long name', source: 'xrpscan', kycApproved: true }}
        visibleElements={{ avatar: true, source: true }}
      />
      <CurrencyElement currency="EUR" issuer="rvYAfWj5gh67oV6fW32ZzP3Aw4Eubs59B" />
      <CurrencyElement currency="XRP" />
      <View style={[AppStyles.row, AppStyles.gapExtraSml]}>
        <TokenAvatar token="Native" />
        {lines.map((line) => (
          <TokenAvatar border key={line.id} token={line} />
        ))}
        <TokenAvatar size={35} tokenPair={['XRP', ...lines.slice(0, 1)]} />
        <TokenIcon token="Native" />
      </View>
    </>
  );
}

function Fees() {
  const [amount, setAmount] = useState('10');
  // This holds the latest choice that the fee picker reported, with its type, its value and the
  // service fee. The text below makes it readable for tests.
  const [told, setTold] = useState('');
  const account = shownAccount();
  // Each render makes a new object, even when the amount is the same. The account pays itself, so
  // no second account is needed.
  const txJson = { TransactionType: 'Payment', Account: account.address, Destination: account.address, Amount: amount };
  // Tests can't reach the state of a component, so each render puts the setter on `parts`. A new
  // amount then changes the transaction that both fee components get.
  Object.assign(parts, { setAmount });
  return (
    <>
      <FeePicker
        onSelect={({ type, value }, fee) => setTold(`${type} ${value} + ${fee.value}`)}
        source={account}
        txJson={txJson}
      />
      <Text>{`Told: ${told}`}</Text>
      <ServiceFee source={account} txJson={txJson} />
      <View style={{ height: 350 }}>
        <NodeList
          dataSource={[...NetworkRepository.getNetworks()].map(({ name, color, defaultNode, nodes }) => ({
            title: name,
            color,
            defaultNode,
            data: nodes,
          }))}
        />
      </View>
    </>
  );
}

function Keypad() {
  const [typed, setTyped] = useState<string[]>([]);
  const input = useRef<SecretNumberInput>(null);
  // Each row is noted before it is judged, so refused rows are listed too. Only rows that start
  // with 1 pass: 140250 is accepted, 554872 is not.
  const take = (row: string) => {
    setTyped([...typed, row]);
    return row.startsWith('1');
  };
  return (
    <>
      <Text onPress={() => input.current?.clearPin()}>{`Rows: ${typed}`}</Text>
      <SecretNumberInput ref={input} validateRow={take} />
    </>
  );
}

/** The test answers each attempt itself. */
function Question() {
  const [question, setQuestion] = useState('Who?');
  // The promise stays open until a test calls `answer` or `fail` of its entry. Each attempt has
  // its own entry, so tests can settle them in any order, for example an old one after the
  // question has changed. Entries are not removed, so the indexes keep counting up.
  const ask = () => new Promise<string>((answer, fail) => void parts.attempts.push({ answer, fail }));
  // `nobody` appears as long as the answer is undefined.
  const { state, answer = 'nobody', load } = useAnswer(question, ask);
  // `load` is replaced at each render, so tests should call it through `parts`. A reference kept
  // from before may belong to an earlier render.
  Object.assign(parts, { load, setQuestion });
  return <Text>{`${question} ${answer}, ${state}`}</Text>;
}

const rows = ['554872', '394230', '209376', '323698', '140250', '387423', '652803', '258676'];
/**
 * The keys are the names that `show` accepts. The components are defined once, outside `Parts`, so
 * a page keeps its state when `Parts` renders again.
 */
const pages: Record<string, () => ReactNode> = {
  Accounts,
  Fees,
  Rows: () => <SecretNumberInput currentRow={2} readonly secretNumbers={rows} />,
  Keypad,
  Question,
};

function Parts({ page }: { page: string }) {
  // The cast relies on `page` being a key of `pages`. Any other name gives undefined, and React
  // can't render that.
  const Page = pages[page] as () => ReactNode;
  return (
    <ScrollView
      contentContainerStyle={[AppStyles.paddingSml, AppStyles.gapSml]}
      style={{ backgroundColor: StyleService.value('$background') }}
    >
      <Page />
    </ScrollView>
  );
}

/** Switches to two networks, one right after the other. */
async function switchTwice(): Promise<void> {
  // The second switch starts as soon as the promise of the first resolves, with no pause for
  // answers that are still on their way. The wallet ends on `TESTNET`. If the first switch fails,
  // the second is not tried.
  for (const key of ['MAINNET', 'TESTNET']) {
    await NetworkService.switchNetwork(NetworkRepository.findOne({ key }) as Network);
  }
}

const id = 'modal.Parts';

function show(page: string): Promise<void> {
  // The name must be registered before `showModal` refers to it. One id serves as the name of the
  // component and as the id of both the stack and the screen.
  Navigation.registerComponent(id, () => Parts);
  return Navigation.showModal({ stack: { id, children: [{ component: { name: id, id, passProps: { page } } }] } });
}

export const parts = {
  accountOf,
  askForAccountKey,
  attempts: [] as { answer: (text: string) => void; fail: () => void }[],
  CoreRepository,
  // This does nothing until the `Question` page has rendered and put its own function here.
  load: async () => {},
  makeWallet,
  Navigator,
  NetworkService,
  // The `Fees` page replaces this one, and `Question` the next, when they render. Before that,
  // calls have no effect.
  setAmount: (_amount: string) => {},
  setQuestion: (_question: string) => {},
  register,
  shownAccount,
  show,
  switchTwice,
};

// The window gets this very object, not a copy, so tests see the functions that the pages put on
// it later.
Object.assign(window, { parts });
