/**
 * Asks for the words of a mnemonic, in one row for each. Some people also have a passphrase or a derivation path.
 */

import { useRef, useState } from 'react';
import { type TextInput, View } from 'react-native';
import { Prompt } from '#/app/dialogs';
import { choose, confirm } from '#/app/dialogs/questions';
import { Navigator } from '#/app/navigation/navigator';
import { AppStyles } from '#/app/theme';
import { AppScreens } from '#/base/constants';
import { describeFailure } from '#/base/failure';
import { Localize } from '#/base/localize';
import { Truncate } from '#/base/strings';
import type { XRPL_Account } from '#/ledger/account';
import { StepFrame } from '#/screens/account/steps/step-frame';
import { AuthenticationService } from '#/services/authentication-service';
import type { Secret } from '#/services/links/read-text';
import { StringType } from '#/services/links/string-type';
import { Button, type DerivationPath, DerivationPathInput, PasswordInput, SettingsRow } from '#/ui/kit';
import { enter, lengths, rowsFor } from './mnemonic-rows';
import { accountsOfWords, doubtsAbout } from './secret-forms';
import { styles } from './styles';
import { useImport } from './use-import';
import { WordRow } from './word-row';

const fewestWords = 6;

/** Resolves after the loading indicator was drawn. Deriving the keys blocks the page, so it must wait for that. */
const afterDrawing = () => new Promise((resolve) => requestAnimationFrame(() => setTimeout(resolve)));

/** The number of letters of an address that fit in a button. */
const ADDRESS_LETTERS = 24;

/** Asks which account the user means if the words fit several. Returns `undefined` when he cancels or the app locks. */
async function chooseAccount(accounts: XRPL_Account[]): Promise<XRPL_Account | undefined> {
  if (accounts.length === 1) return accounts[0];
  const question = {
    title: Localize.t('global.warning'),
    message: Localize.t('account.mnemonicCapitals'),
    // In a hidden page, everything may have taken so long that the app is locked now.
    until: AuthenticationService.presence,
  };
  const toChoice = (answer: XRPL_Account) => ({ text: Truncate(answer.address ?? '', ADDRESS_LETTERS), answer });
  // The dialog highlights its last button, so the likeliest account comes last.
  return choose(question, accounts.toReversed().map(toChoice));
}

export function EnterMnemonicStep() {
  const { isShown, setImportedAccount, goNext } = useImport();
  const [words, setWords] = useState(() => rowsFor([], 16));
  /** `undefined` while the switch for a passphrase is off. */
  const [passphrase, setPassphrase] = useState<string>();
  /** `undefined` while the switch for a path is off. */
  const [path, setPath] = useState<Partial<DerivationPath> | 'refused'>();
  const [isLoading, setIsLoading] = useState(false);
  const rows = useRef<(TextInput | null)[]>([]);

  const takeScanned = (scanned: Secret) => {
    if ('mnemonic' in scanned) setWords(rowsFor(scanned.mnemonic.split(' ')));
  };
  const scan = () => Navigator.showModal(AppScreens.Modal.Scan, { type: StringType.XrplSecret, onRead: takeScanned });

  const confirmWords = async () => {
    const title = Localize.t('global.warning');
    for (const { question, rows } of doubtsAbout(words)) {
      // The words are hidden, so the message tells the numbers of their rows.
      const message = [rows.join(', '), Localize.t(question)].filter(Boolean).join('\n\n');
      const isMeant = await confirm({ title, message, proceed: Localize.t('global.continue'), style: 'destructive' });
      if (!isMeant || !isShown()) return false;
    }
    return true;
  };
  const next = async () => {
    if (words.filter(Boolean).length < fewestWords) return Prompt('Error', Localize.t('account.pleaseEnterAllWords'));
    if (path === 'refused') return Prompt('Error', Localize.t('account.derivationPathForm'));
    if (!(await confirmWords())) return;
    setIsLoading(true);
    await afterDrawing();
    try {
      const account = await chooseAccount(accountsOfWords(words, { passphrase, ...path }));
      if (!account) return;
      setImportedAccount(account);
      goNext('ConfirmPublicKey');
    } catch (refusal) {
      Prompt('Error', describeFailure(refusal));
    } finally {
      setIsLoading(false);
    }
  };

  return (
    <StepFrame
      explanation={Localize.t('account.howManyWordsYourMnemonicIs')}
      name="enter-mnemonic"
      next={{ isLoading, onPress: next }}
      question={Localize.t('account.pleaseEnterYourMnemonic')}
    >
      <View style={styles.lengths}>
        {lengths.map((count) => (
          <Button
            aria-selected={count === words.length}
            contrast={count === words.length}
            key={count}
            label={String(count)}
            light={count !== words.length}
            onPress={() => setWords(rowsFor(words, count))}
            roundedSmallBlock
            style={AppStyles.flex1}
          />
        ))}
      </View>
      <Button
        icon="IconQR"
        iconSize={18}
        label={Localize.t('account.scanFromQR')}
        light
        onPress={scan}
        roundedSmallBlock
      />
      <View style={styles.words}>
        {words.map((word, row) => (
          <WordRow
            // biome-ignore lint/suspicious/noArrayIndexKey: rows have no id, only a position.
            key={row}
            number={row + 1}
            onChange={(typed) => setWords(enter(words, row, typed))}
            onNext={row < words.length - 1 ? () => rows.current[row + 1]?.focus() : undefined}
            ref={(field) => {
              rows.current[row] = field;
            }}
            word={word}
          />
        ))}
      </View>
      <SettingsRow
        checked={passphrase !== undefined}
        label={Localize.t('account.useMnemonicPassphrase')}
        onChange={(isOn) => setPassphrase(isOn ? '' : undefined)}
      />
      {passphrase !== undefined && (
        <PasswordInput autoFocus onChange={setPassphrase} placeholder={Localize.t('account.mnemonicPassphrase')} />
      )}
      <SettingsRow
        checked={path !== undefined}
        label={Localize.t('account.alternativeDerivationPath')}
        onChange={(isOn) => setPath(isOn ? {} : undefined)}
      />
      {path !== undefined && (
        <DerivationPathInput autoFocus onChange={(path, isRefused) => setPath(isRefused ? 'refused' : path)} />
      )}
    </StepFrame>
  );
}
