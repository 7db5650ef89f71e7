/*
 * Shows the amount field for the native asset and for a token. `Field` holds the value and hands
 * it back to the input, and below it shows the reason of a refusal and the value as reported.
 */
import { useState } from 'react';
import { Text, View } from 'react-native';
import { AppStyles } from '#/app/theme';
import { Localize } from '#/base/localize';
import { AmountInput, AmountRefusal, AmountValueType } from '#/ui/kit';
import type { Examples } from '../show-examples';

const separator = new URLSearchParams(location.search).get('separator');
// Runs while the module loads, so the number format is set before a field renders. With
// `?separator=,` decimals use a comma, and the point becomes the delimiter.
if (separator) Localize.setSettings({ separator, delimiter: '.', languageCode: 'de', locale: 'de_DE' });

function Field({ type, start }: { type: AmountValueType; start?: string }) {
  const [value, setValue] = useState(start);
  const [refusal, setRefusal] = useState<string>();
  return (
    <View>
      <AmountInput
        accessibilityLabel={type}
        onChange={setValue}
        onRefusal={setRefusal}
        style={[AppStyles.h2, AppStyles.mono]}
        testID={type}
        value={value}
        valueType={type}
      />
      <AmountRefusal reason={refusal} />
      <Text style={AppStyles.subtext} testID={`${type} report`}>
        {value || 'Nothing yet'}
      </Text>
    </View>
  );
}

/**
 * The token starts with 16 digits, beyond what a JavaScript number holds exactly, so the value has
 * to stay a string.
 */
export const examples: Examples = {
  'The native asset': () => <Field type={AmountValueType.Native} />,
  'A token': () => <Field start="9999999999999999" type={AmountValueType.IOU} />,
};
