/**
 * Shows an amount, or an input if the request leaves the amount open. Each key press changes the transaction.
 */
import { type ReactNode, useRef, useState } from 'react';
import { Text, type TextInput, View } from 'react-native';
import { StyleService } from '#/app/theme';
import { Localize } from '#/base/localize';
import { recordOf } from '#/base/unknown';
import type { AmountValue } from '#/ledger/model/fields';
import { readAmount, writeAmount } from '#/ledger/model/fields/amount';
import { getNativeAsset } from '#/ledger/model/monetary';
import { type BigNumber, parseDecimal } from '#/platform/decimal';
import { EditButton } from '#/screens/components/edit-button';
import { AmountInput, AmountRefusal, AmountValueType, Card } from '#/ui/kit';
import { AmountBox, amountSize, Origin } from './amount-box';
import { useHold } from './holds';
import { currencyName } from './rows';
import { TemplateStyles } from './styles';
import type { TemplateProps } from './template-props';
import { useTelling } from './told';

type Asset = Omit<AmountValue, 'value'>;

interface TypedAmount {
  asset: Asset;
  /** Decimal text. Empty if there is no amount. */
  value: string;
  isEditable: boolean;
  enter: (value: string, asset?: Asset) => void;
}

/** Also works if the amount has no value yet. */
function assetOf(stored: unknown): Asset {
  const { currency, issuer, mpt_issuance_id } = recordOf(stored) as Partial<AmountValue>;
  if (mpt_issuance_id) return { currency: '', mpt_issuance_id };
  return currency ? { currency, issuer } : { currency: getNativeAsset() };
}

const textOf = (stored: unknown) => readAmount(stored)?.value ?? '';

/**
 * An amount that the request leaves open can be changed during the whole review. The slide is held until it is higher
 * than 0. `memberFor` is needed if the amount decides which member of the transaction contains it.
 */
export function useTypedAmount(
  { transaction, payload, forceRender }: TemplateProps,
  field: string,
  memberFor: (typed?: BigNumber) => string = () => field,
): TypedAmount {
  const { _tx: json } = transaction;
  const [isEditable] = useState(() => payload.leavesOpen(field));
  const [member, setMember] = useState(field);
  const [asset, setAsset] = useState(() => assetOf(json[field]));
  const [value, setValue] = useState(() => textOf(json[field]));
  useTelling([member]);
  useHold(isEditable && !parseDecimal(textOf(json[member]))?.isGreaterThan(0));

  const enter = (next: string, of = asset) => {
    const decimal = parseDecimal(next);
    const written = decimal && writeAmount({ ...of, value: decimal.toFixed() });
    const place = memberFor(decimal);
    delete json[member];
    // A token keeps its name without a value. Otherwise, it would count as the native asset when this is drawn again.
    json[place] = written ?? (of.currency === getNativeAsset() ? undefined : { ...of, value: '' });
    setMember(place);
    setAsset(of);
    setValue(next);
    forceRender();
  };
  return { asset, value, isEditable, enter };
}

/** The width of the edit button, in letters. */
const BUTTON = 6;

export function AmountEntry({ amount, children }: { amount: TypedAmount; children?: ReactNode }) {
  const field = useRef<TextInput>(null);
  const [refusal, setRefusal] = useState<string>();
  const { value, asset } = amount;
  const currency = currencyName(asset.currency);
  if (!amount.isEditable) {
    return (
      <AmountBox currency={currency} isMain issuer={asset.issuer} token={asset.mpt_issuance_id} value={value}>
        {children}
      </AmountBox>
    );
  }
  const digitsOf = (shown: string) => Math.max(shown.length, 1) + 1;
  const sizeOf = (shown: string) => amountSize(digitsOf(shown) + currency.length + BUTTON, Number.POSITIVE_INFINITY);
  const styleOf = (shown: string) => {
    const fontSize = sizeOf(shown);
    return [TemplateStyles.amountInput, { fontSize, width: (digitsOf(shown) * fontSize) / 2 }];
  };
  const focus = () => field.current?.focus();
  return (
    <Card isPassedOver onPress={focus} style={TemplateStyles.amountBox}>
      <View style={TemplateStyles.amountLine}>
        <AmountInput
          accessibilityLabel={Localize.t('global.amount')}
          fractional={!asset.mpt_issuance_id}
          onChange={(text) => amount.enter(text)}
          onRefusal={setRefusal}
          placeholderTextColor={StyleService.ink('$textSecondary')}
          ref={field}
          style={styleOf}
          testID="amount-input"
          value={value}
          valueType={asset.currency === getNativeAsset() ? AmountValueType.Native : AmountValueType.IOU}
        />
        <Text
          numberOfLines={1}
          style={[TemplateStyles.amountInput, { fontSize: sizeOf(value) }, TemplateStyles.amountCurrency]}
        >
          {currency}
        </Text>
        <EditButton iconSize={13} onPress={focus} subject={Localize.t('global.amount')} />
      </View>
      <AmountRefusal reason={refusal} />
      {asset.issuer ? <Origin caption="global.issuer" id={asset.issuer} /> : null}
      {asset.mpt_issuance_id ? <Origin caption="global.mpTokenIssuanceID" id={asset.mpt_issuance_id} /> : null}
      {children}
    </Card>
  );
}
