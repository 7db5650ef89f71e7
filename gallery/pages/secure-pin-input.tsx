/*
 * Demonstrates SecurePinInput with its own keypad and with the phone's keyboard. Keypad reports
 * what the input calls back with.
 */
import { useRef, useState } from 'react';
import { Text, View } from 'react-native';
import { AppStyles } from '#/app/theme';
import { SecurePinInput, TextInput } from '#/ui/kit';
import type { Examples } from '../show-examples';

function Keypad() {
  const input = useRef<SecurePinInput>(null);
  // Holds the latest event, from biometry or a finished code.
  const [report, setReport] = useState('Nothing yet');
  return (
    <View>
      <SecurePinInput
        ref={input}
        condensed
        onBiometryPress={() => setReport('biometry')}
        onInputFinish={(code) => {
          // '123456' gives "6 digits, the last one 6".
          setReport(`${code.length} digits, the last one ${code.at(-1)}`);
          // Six zeros are the one code that empties the input from here; after others this
          // component leaves it as it is.
          if (code === '000000') input.current?.clearInput();
        }}
        virtualKeyboard
      />
      <Text style={AppStyles.subtext} testID="report">
        {report}
      </Text>
      <TextInput accessibilityLabel="Another field" placeholder="Digits typed here stay here" testID="field" />
    </View>
  );
}

export const examples: Examples = {
  'With a keypad': Keypad,
  'At work, without biometry': () => <SecurePinInput isLoading supportBiometric={false} virtualKeyboard />,
  'With the keyboard of the phone': () => <SecurePinInput clearOnFinish length={4} />,
};
