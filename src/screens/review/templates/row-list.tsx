/**
 * Draws the rows of a transaction.
 */
import { Fragment, type ReactNode, useContext } from 'react';
import { Text, View } from 'react-native';
import { AccountElement } from '#/screens/components/account-element/account-element';
import { CurrencyElement } from '#/screens/components/currency-element/currency-element';
import { NFTokenElement, URITokenElement } from '#/screens/components/nft-elements';
import { Card, FormField, InfoMessage, JsonTree } from '#/ui/kit';
import { CloseFields } from '#/ui/kit/form-field/close-fields';
import { AmountBox, lettersOf } from './amount-box';
import { CopyButton } from './copy-button';
import { Hooks } from './hooks';
import { LongText } from './long-text';
import { OfferViewer } from './offer-viewer';
import { membersOf, type Rows, type RowsByMember, rowsOf, shown, type TemplateRow } from './rows';
import { TemplateStyles } from './styles';
import type { TemplateProps } from './template-props';
import { useTelling } from './told';

type Views = {
  [Kind in TemplateRow['kind']]: (row: Extract<TemplateRow, { kind: Kind }>, review: TemplateProps) => ReactNode;
};

const views: Views = {
  account: ({ address, tag }) => <AccountElement address={address} containerStyle={TemplateStyles.account} tag={tag} />,
  amount: (row) => <AmountBox {...row} />,
  asset: ({ asset }) => <CurrencyElement {...asset} containerStyle={TemplateStyles.account} />,
  text: ({ text, ...look }) => <LongText {...look}>{text}</LongText>,
  notice: ({ type, text }) => <InfoMessage label={text} type={type} />,
  nft: ({ id }, { source }) => <NFTokenElement account={source.address} nfTokenId={id} truncate={false} />,
  uriToken: ({ id, object, warnsOfBurning }) => (
    <URITokenElement object={object} showBurnableStatus={warnsOfBurning} truncate={false} uriTokenId={id} />
  ),
  offer: (offer, review) => (
    <OfferViewer offer={offer} review={review}>
      {(rows) => <RowList review={review} rows={rows} />}
    </OfferViewer>
  ),
  chips: ({ texts }) => (
    <View style={TemplateStyles.chips}>
      {texts.map((text, index) => (
        // biome-ignore lint/suspicious/noArrayIndexKey: the texts keep their places, and two may be equal.
        <Fragment key={index}>
          {index > 0 ? <Text style={TemplateStyles.value}>:</Text> : null}
          <View style={TemplateStyles.hookParamText}>
            <LongText>{text}</LongText>
          </View>
        </Fragment>
      ))}
    </View>
  ),
  box: ({ rows }, review) => (
    <Card style={TemplateStyles.box}>
      {rows.map((row) => (
        <BoxedRow key={row.caption ?? row.kind} review={review} row={row} />
      ))}
    </Card>
  ),
  json: ({ value }) => (
    <Card>
      <JsonTree data={value} isOpen />
    </Card>
  ),
  hooks: (_, review) => <Hooks {...review} />,
};

function draw(row: TemplateRow, review: TemplateProps): ReactNode {
  // The compiler doesn't know that this view belongs to the `kind` of this row.
  return (views[row.kind] as (row: TemplateRow, review: TemplateProps) => ReactNode)(row, review);
}

/** Texts with at most this many letters stand side by side: always in a box, and elsewhere when the request is long. */
const SHORT = 20;

const isShort = (row: TemplateRow) => row.kind === 'text' && !row.isLarge && row.text.length <= SHORT;

/** With more letters, an amount needs more than half of the width on a small phone. */
const SMALL = 10;

/** A single letter of another script may be as wide as a sentence, and would cover the amount beside it. */
const hasUsualLetters = (name: string) => /^[ -~]*$/.test(name);

const isSmallAmount = (row: TemplateRow) =>
  row.kind === 'amount' && !row.issuer && !row.token && hasUsualLetters(row.currency) && lettersOf(row) <= SMALL;

function BoxedRow({ row, review }: { row: TemplateRow; review: TemplateProps }) {
  if (row.kind !== 'text') return <View style={TemplateStyles.boxLine}>{draw(row, review)}</View>;
  return (
    <View style={isShort(row) ? TemplateStyles.half : TemplateStyles.boxLine}>
      <Text style={TemplateStyles.boxLabel}>{row.caption}</Text>
      <LongText>{row.text}</LongText>
    </View>
  );
}

/** Groups the rows. A row without a caption belongs to the group above it, if it has the same kind. */
function sections(rows: TemplateRow[]): [TemplateRow, ...TemplateRow[]][] {
  const found: [TemplateRow, ...TemplateRow[]][] = [];
  for (const row of rows) {
    const last = found.at(-1);
    if (last && !row.caption && last[0].caption && row.kind === last[0].kind) last.push(row);
    else found.push([row]);
  }
  return found;
}

interface RowListProps {
  /** Rows of the transaction itself are stored under the names of its members. */
  rows: Rows | RowsByMember;
  review: TemplateProps;
}

const isList = (rows: Rows | RowsByMember): rows is Rows => Array.isArray(rows);

export function RowList({ rows, review }: RowListProps) {
  useTelling(isList(rows) ? [] : membersOf(rows));
  const closeness = useContext(CloseFields);
  const isClose = closeness !== undefined;
  const fields = sections(shown(isList(rows) ? rows : rowsOf(rows))).map((section, index) => {
    const [first] = section;
    const isFact = isClose && section.every(isShort);
    const isAmount = closeness === 'closest' && section.every(isSmallAmount);
    const width = isClose && [
      isFact || isAmount ? TemplateStyles.half : TemplateStyles.wholeLine,
      isAmount && TemplateStyles.halfAmount,
    ];
    const content = section.map((row, place) => (
      // biome-ignore lint/suspicious/noArrayIndexKey: a transaction's rows keep their places.
      <View key={place}>{draw(row, review)}</View>
    ));
    const key = `${index} ${first.caption}`;
    if (!first.caption) {
      return (
        <View key={key} style={[TemplateStyles.field, width]}>
          {content}
        </View>
      );
    }
    return (
      <FormField action={copyButton(first)} caption={first.caption} key={key} style={width}>
        <View style={[isFact && TemplateStyles.chips, TemplateStyles.list]}>{content}</View>
      </FormField>
    );
  });
  // One element for both layouts: otherwise the rows would be created again, and would look up their names again.
  return <View style={isClose && TemplateStyles.columns}>{fields}</View>;
}

function copyButton(row: TemplateRow): ReactNode {
  if (row.kind !== 'text' || !row.copied) return null;
  return <CopyButton copied={row.copied} text={row.text} />;
}
