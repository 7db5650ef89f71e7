/**
 * The amounts that left the account or came in, and those that may still do so. What the account gives comes first.
 */
import { Fragment, type ReactNode } from 'react';
import { View } from 'react-native';
import { IMITATION } from '#/base/foreign-text';
import type { AssetDetails } from '#/ledger/model/explanation';
import type { AmountValue } from '#/ledger/model/fields';
import { NormalizeCurrencyCode } from '#/ledger/model/monetary';
import { NFTokenElement, URITokenElement } from '#/screens/components/nft-elements';
import { minusOf } from '#/screens/events/view-event';
import { findLine } from '#/services/payments/available-amount';
import { AddressText, AmountText, Icon } from '#/ui/kit';
import { OnTint } from '#/ui/kit/on-tint';
import { styles } from './styles';
import type { WidgetProps } from './widget-props';

/**
 * Sorts what the view lists into three groups: NFTs and URI tokens, amounts that leave, and
 * amounts that come in. Entries of `possible` without an action fit none of them and follow at the
 * end. `account` may be missing, and then no amount counts as foreign.
 */
export function AssetsMutationsWidget({ view, address, account }: WidgetProps) {
  const { assets, sent, received, possible } = view;
  /** Anybody can issue a token called "USD". If the account doesn't hold this token, people must see its issuer. */
  const isForeign = ({ currency, issuer }: AmountValue) =>
    issuer !== undefined && issuer !== address && account !== undefined && !findLine(account, { currency, issuer });
  // Called without an argument, it picks the entries whose `action` is undefined.
  const withAction = (wanted?: string) => possible.filter(({ action }) => action === wanted);
  const groups: ReactNode[][] = [
    assets.map((asset) => <Asset account={address} asset={asset} key={idOf(asset)} />),
    [
      ...sent.map((amount) => <Amount {...amount} key={keyOf(amount)} kind="sent" />),
      ...withAction('DEC').map((amount) => (
        // The money in the user's own payment channel has left the balance, although it may still return.
        <Amount {...amount} key={keyOf(amount)} kind={amount.effect === 'IMMEDIATE_EFFECT' ? 'sent' : 'mayLeave'} />
      )),
    ],
    [
      ...received.map((amount) => <Amount {...amount} key={keyOf(amount)} kind="received" />),
      ...withAction('INC').map((amount) => (
        <Amount {...amount} isForeign={isForeign(amount)} key={keyOf(amount)} kind="mayCome" />
      )),
    ],
  ];
  // Empty groups must go before drawing, because the switch icon stands in front of each group
  // except the first. With one sent and one received amount and no assets, two groups remain and
  // one icon stands between them.
  const shown = groups.filter((group) => group.length > 0);
  const unmoved = withAction(undefined);
  if (shown.length + unmoved.length === 0) return null;
  return (
    <View style={styles.amounts} testID="event-amounts">
      {shown.map((group, index) => (
        // biome-ignore lint/suspicious/noArrayIndexKey: groups have no id, only a position.
        <Fragment key={index}>
          {index > 0 ? <Icon name="IconSwitchAccount" size={22} style={styles.icon} /> : null}
          {group}
        </Fragment>
      ))}
      {unmoved.map((amount) => (
        <Amount {...amount} key={keyOf(amount)} kind="mayCome" />
      ))}
    </View>
  );
}

const idOf = (asset: AssetDetails) => (asset.type === 'NFToken' ? asset.nfTokenId : asset.uriTokenId);
/**
 * An amount without an issuer gets a key ending in "undefined", which keeps it apart from an
 * issued token with the same code.
 */
const keyOf = ({ currency, issuer }: AmountValue) => `${currency} ${issuer}`;

const Asset = ({ asset, account }: { asset: AssetDetails; account: string }) => (
  <OnTint value={true}>
    <View style={styles.assets}>
      {asset.type === 'NFToken' ? (
        <NFTokenElement account={account} containerStyle={styles.asset} nfTokenId={asset.nfTokenId} />
      ) : (
        <URITokenElement containerStyle={styles.asset} uriTokenId={asset.uriTokenId} />
      )}
    </View>
  </OnTint>
);

/**
 * Each value is also the name of a text colour in `styles`, and "sent" and "received" have a
 * matching `sentIcon` and `receivedIcon` there. Renaming a kind means renaming those entries too.
 */
type Kind = 'sent' | 'received' | 'mayLeave' | 'mayCome';

const icons = { sent: 'IconCornerRightUp', received: 'IconCornerRightDown' } as const;

/** Only amounts that have moved have an arrow. */
function Amount({ value, currency, issuer, kind, isForeign }: AmountValue & { kind: Kind; isForeign?: boolean }) {
  // Outgoing amounts get the prefix that `minusOf` returns. Incoming ones get none, so colour and
  // arrow tell them apart.
  const leaves = kind === 'sent' || kind === 'mayLeave';
  // Two independent reasons to show the issuer: the caller found no trust line for the token,
  // which is only checked for possible incoming amounts, or the readable currency code begins with
  // the imitation mark, which is checked for every kind.
  const needsIssuer = isForeign || NormalizeCurrencyCode(currency).startsWith(IMITATION);
  return (
    <View style={[styles.amountBox, needsIssuer && styles.wrapped]}>
      {kind === 'sent' || kind === 'received' ? (
        <Icon name={icons[kind]} size={22} style={styles[`${kind}Icon`]} />
      ) : null}
      <AmountText
        currency={currency}
        prefix={leaves ? minusOf({ value, currency }) : undefined}
        style={[styles.amount, styles[kind]]}
        truncateLp
        value={value}
      />
      {needsIssuer && issuer ? <AddressText>{issuer}</AddressText> : null}
    </View>
  );
}
