/*
 * Shows PasswordInput with validation, without it, and locked against editing.
 */
import { useState } from 'react';
import { Text, View } from 'react-native';
import { AppStyles } from '#/app/theme';
import { PasswordInput } from '#/ui/kit';
import type { Examples } from '../show-examples';

function Scoring() {
  // False until the first onChange. The text itself is ignored; the verdict is the second
  // argument, worked out by PasswordInput from `validate` and `minLength`.
  const [isValid, setIsValid] = useState(false);
  return (
    <View>
      <PasswordInput
        minLength={8}
        onChange={(_, valid) => setIsValid(valid)}
        placeholder="New passphrase"
        testID="passphrase"
        validate
      />
      <Text style={AppStyles.subtext} testID="report">
        {isValid ? 'Good enough' : 'Not good enough'}
      </Text>
    </View>
  );
}

export const examples: Examples = {
  'A new one': Scoring,
  'A known one': () => <PasswordInput placeholder="Passphrase" />,
  'Not to be changed': () => <PasswordInput editable={false} placeholder="Passphrase" />,
};
