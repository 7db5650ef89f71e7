/**
 * The rows of a settings screen, as data: the screen says what there is, and its handlers do the rest.
 */
import { isValidElement, type ReactElement } from 'react';
import { Text, View } from 'react-native';
import { AppStyles, StyleService } from '#/app/theme';
import { AddressText, SettingsRow, type SettingsRowProps } from '#/ui/kit';

/** An address or another long code. It stands below its label, for people to copy. */
interface CodeRow {
  label: string;
  code: string;
}

/** Or one that draws itself, or false: none at the moment. */
export type Row = SettingsRowProps | CodeRow | ReactElement | false;

export function SettingsRows({ rows }: { rows: Row[] }) {
  return rows.map((row, index) => {
    if (!row || isValidElement(row)) return row;
    if ('code' in row) return <LongRow key={row.label} {...row} />;
    // biome-ignore lint/suspicious/noArrayIndexKey: a new language changes its label, and it must keep the focus.
    return <SettingsRow key={index} {...row} />;
  });
}

function LongRow({ label, code }: CodeRow) {
  return (
    <View style={styles.row}>
      <Text style={AppStyles.p}>{label}</Text>
      <AddressText isWhole>{code}</AddressText>
    </View>
  );
}

const styles = StyleService.create({
  row: {
    alignSelf: 'stretch',
    gap: 5,
    paddingBottom: 10,
    marginTop: 10,
    borderBottomColor: '$transparentContrast',
    borderBottomWidth: 1,
  },
});
