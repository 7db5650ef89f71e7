/**
 * The screen on which people ask for a payment. It has a link to send and a QR code to show.
 */
import { Component, useState } from 'react';
import { Text, View } from 'react-native';
import { copyText } from '#/app/dialogs/copy-text';
import { Navigator } from '#/app/navigation/navigator';
import { AppSizes, AppStyles, StyleService } from '#/app/theme';
import { AppScreens } from '#/base/constants';
import { Localize } from '#/base/localize';
import { NetworkService } from '#/ledger/network/network-service';
import type { Options } from '#/platform/navigation';
import { Share } from '#/platform/share';
import { AccountPicker } from '#/screens/components/account-picker/account-picker';
import type { HeldAsset } from '#/screens/components/currency-item/currency-item';
import { Page } from '#/screens/components/page';
import { useNetwork } from '#/screens/components/use-network';
import { useTokenUpdates } from '#/screens/components/use-token-updates';
import { AmountField } from '#/screens/payments/amount-field';
import type { Account } from '#/storage/models/account';
import { type TrustLine, tokenOfLine } from '#/storage/models/trust-line';
import { AccountRepository, CoreRepository } from '#/storage/repositories';
import { AmountValueType, Button, CheckBox, FormField, HorizontalLine, QRCode, TouchableDebounce } from '#/ui/kit';
import { requestLink } from './request-link';

/**
 * The class carries the static name and options of the screen. The content is a function
 * component, because hooks don't work in classes.
 */
export class RequestView extends Component {
  static screenName = AppScreens.Transaction.Request;
  static options: Options = { bottomTabs: { visible: false } };

  override render() {
    return <RequestForm />;
  }
}

/**
 * The link isn't stored but derived from the account, amount, asset and network on each render.
 * Sharing, copying and the QR code therefore use the same text.
 */
function RequestForm() {
  const network = useNetwork();
  const accounts = [...AccountRepository.getAccounts().sorted('order')];
  // The function runs on the first render only. Without a default account, the first one by
  // `order` is chosen.
  const [source, setSource] = useState(() => CoreRepository.getDefaultAccount() ?? accounts[0]);
  // Kept here and not in the field, so that the amount is still there when people switch it off
  // and on again.
  const [amount, setAmount] = useState('');
  const [withAmount, setWithAmount] = useState(true);
  // Set by `AmountField`. It can outlast the field when the amount is switched off, which is why
  // `hasLink` looks at `withAmount` too.
  const [refusal, setRefusal] = useState<string>();
  // There is no link while the amount is invalid, because a link without it would ask for any amount.
  const hasLink = !(withAmount && refusal);
  // `undefined` stands for the network's native asset, both here and in `AssetButton`.
  const [asset, setAsset] = useState<TrustLine>();
  // Shared by the row and the box inside it, so that a press on either has the same effect.
  const toggleAmount = () => setWithAmount(!withAmount);

  // The network for which the current asset and amount were entered.
  const [chosenOn, setChosenOn] = useState(network);
  // On another network, the same amount is worth something else.
  if (network !== chosenOn) {
    // Setting state while rendering makes React drop this output and render again at once, so the
    // old asset never appears with the new network. This line also ends the repetition: without
    // it, the condition would stay true and React would stop with an error.
    setChosenOn(network);
    setAsset(undefined);
    setAmount('');
  }

  // Built even while the amount is refused; `hasLink` then disables both buttons and hides the QR
  // code. With the amount switched off, `undefined` is passed, so the typed text stays out of the
  // link.
  const link = requestLink({
    address: source?.address ?? '',
    amount: withAmount ? amount : undefined,
    network: NetworkService.getNetwork().key,
    token: asset && tokenOfLine(asset),
  });
  const copy = () => void copyText(link, Localize.t('global.requestCopied'));

  return (
    <Page
      // Keeps the worth, which stands below the amount, visible above the keyboard.
      calculateExtraOffset={(_field, height) => (asset ? 0 : height)}
      testID="request-screen"
      title="Request"
    >
      <FormField caption={`${Localize.t('global.receiveOnAccount')}:`}>
        <AccountPicker accounts={accounts} onSelect={setSource} selectedItem={source} />
      </FormField>
      <TouchableDebounce
        accessibilityRole="checkbox"
        aria-checked={withAmount}
        onPress={toggleAmount}
        style={styles.choice}
        testID="amount-choice"
      >
        <Text style={AppStyles.p}>{Localize.t('global.requestWithAmount')}</Text>
        <CheckBox checked={withAmount} onPress={toggleAmount} style={styles.checkBox} />
      </TouchableDebounce>
      {withAmount ? (
        <AmountField
          action={<AssetButton account={source} asset={asset} onSelect={setAsset} />}
          hasWorth={!asset}
          onChange={setAmount}
          onRefusal={setRefusal}
          value={amount}
          valueType={asset ? AmountValueType.IOU : AmountValueType.Native}
        />
      ) : null}
      <HorizontalLine height={1} style={styles.rule} />
      <FormField caption={`${Localize.t('global.requestLinkNow')}:`}>
        <View style={styles.buttons}>
          <View style={AppStyles.flex1}>
            <Button
              icon="IconShare"
              isDisabled={!hasLink}
              label={Localize.t('global.share')}
              light
              onPress={() => void Share.share({ message: link }).catch(() => undefined)}
              testID="share-button"
            />
          </View>
          <View style={AppStyles.flex1}>
            <Button
              icon="IconClipboard"
              isDisabled={!hasLink}
              label={Localize.t('global.copy')}
              light
              onPress={copy}
              testID="copy-button"
            />
          </View>
        </View>
      </FormField>
      {hasLink ? (
        <FormField caption={`${Localize.t('global.orShareQr')}:`}>
          <QRCode size={140} style={styles.code} value={link} />
        </FormField>
      ) : null}
    </Page>
  );
}

interface AssetButtonProps {
  /**
   * Without an account, only the native asset is offered.
   */
  account?: Account;
  asset?: TrustLine;
  onSelect: (asset?: TrustLine) => void;
}

/**
 * Shows the chosen asset and opens the list to change it. The choice itself belongs to the form,
 * which gets it through `onSelect`.
 */
function AssetButton({ account, asset, onSelect }: AssetButtonProps) {
  useTokenUpdates();
  const nativeAsset = NetworkService.getNativeAsset();
  const choose = () => {
    // Read at the press, so the list has the lines of that moment. A balance of "0" is enough,
    // because people can ask for a token that they don't have yet. A line with "-5" is listed only
    // if it is an obligation, and liquidity pool tokens are left out.
    const lines = [...(account?.lines?.sorted('order') ?? [])].filter(
      (line) => !line.isLiquidityPoolToken() && (Number(line.balance) >= 0 || line.obligation),
    );
    void Navigator.showOverlay(AppScreens.Overlay.SelectCurrency, {
      account,
      currencies: [nativeAsset, ...lines],
      selectedItem: asset ?? nativeAsset,
      // The native asset is in the list as a string and tokens are trust lines, so the type tells
      // them apart. A string becomes `undefined`, the form's value for the native asset.
      onSelect: (item: HeldAsset) => onSelect(typeof item === 'string' ? undefined : item),
    });
  };
  const label = asset?.getFormattedCurrency() ?? nativeAsset;
  return (
    <Button
      accessibilityLabel={`${Localize.t('global.asset')}: ${label}`}
      icon="IconChevronDown"
      iconPosition="right"
      label={label}
      light
      onPress={choose}
      roundedSmall
      testID="asset-button"
    />
  );
}

/**
 * `space-between` moves the text and the box to opposite ends of the row. Without padding, the box
 * ends flush with the edge.
 */
const styles = StyleService.create({
  choice: { flexDirection: 'row', alignItems: 'center', justifyContent: 'space-between', marginVertical: 15 },
  checkBox: { width: 'auto', padding: 0 },
  rule: { marginVertical: AppSizes.paddingSml },
  buttons: { flexDirection: 'row', gap: 10 },
  code: { alignSelf: 'center' },
});
