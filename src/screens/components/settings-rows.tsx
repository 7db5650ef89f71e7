/**
 * Draws the rows of a settings screen from a list.
 */
import { isValidElement, type ReactElement } from 'react';
import { Text, View } from 'react-native';
import { AppStyles, StyleService } from '#/app/theme';
import { AddressText, SettingsRow, type SettingsRowProps } from '#/ui/kit';

/** An address or another long code. It stands below its label, so that people can copy it. */
interface CodeRow {
  label: string;
  code: string;
}

/** A `ReactElement` draws itself. `false` is left out. */
export type SettingsItem = SettingsRowProps | CodeRow | ReactElement | false;

export function SettingsRows({ rows }: { rows: SettingsItem[] }) {
  return rows.map((row, index) => {
    if (!row || isValidElement(row)) return row;
    if ('code' in row) return <LongRow key={row.label} {...row} />;
    // biome-ignore lint/suspicious/noArrayIndexKey: a new language changes the label, but the row must keep the focus.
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
