/**
 * Shows an amount with all its digits. It is never cut off.
 */
import { type ReactNode, useContext } from 'react';
import { Text } from 'react-native';
import { AppFonts } from '#/app/theme';
import { Localize, type TranslationKey } from '#/base/localize';
import { amountRoom } from '#/screens/payments/fitting-size';
import { AddressText, AmountText, Card } from '#/ui/kit';
import { CloseFields } from '#/ui/kit/form-field/close-fields';
import { OnTint } from '#/ui/kit/on-tint';
import type { AmountRow } from './rows';
import { TemplateStyles } from './styles';

const { h2, h4, p } = AppFonts;

/**
 * Returns the largest font size with which so many letters fit on one line. Letters are half as wide as high. A longer
 * text breaks into several lines.
 */
export function amountSize(letters: number, largest = h4.size): number {
  return [h2.size, h4.size].find((size) => size <= largest && (letters * size) / 2 <= amountRoom) ?? p.size;
}

/** The number of letters that people see. */
export const lettersOf = ({ value, currency }: Pick<AmountRow, 'value' | 'currency'>): number =>
  `${Localize.formatNumber(value, 0, false)} ${currency}`.length;

interface AmountBoxProps extends Pick<AmountRow, 'value' | 'currency' | 'issuer' | 'token' | 'isDanger'> {
  isMain?: boolean;
  children?: ReactNode;
}

export function AmountBox({ value, currency, issuer, token, isDanger, isMain, children }: AmountBoxProps) {
  return (
    <Card
      style={[
        TemplateStyles.amountBox,
        (useContext(CloseFields) === 'closest' || !isMain) && TemplateStyles.amountBoxLow,
        useContext(OnTint) && TemplateStyles.amountBoxOnTint,
      ]}
    >
      <AmountText
        currency={currency}
        immutable
        style={[
          TemplateStyles.amountInput,
          isDanger && TemplateStyles.danger,
          { fontSize: amountSize(lettersOf({ value, currency }), isMain ? h2.size : h4.size) },
        ]}
        value={value}
      />
      {issuer ? <Origin caption="global.issuer" id={issuer} /> : null}
      {token ? <Origin caption="global.mpTokenIssuanceID" id={token} /> : null}
      {children}
    </Card>
  );
}

/** Shows the issuer or the id of a token, because other tokens may have the same name, or it has no name. */
export function Origin({ caption, id }: { caption: TranslationKey; id: string }) {
  return (
    <Text style={TemplateStyles.boxLabel}>
      {`${Localize.t(caption)}: `}
      <AddressText>{id}</AddressText>
    </Text>
  );
}
