/*
 * Shows PinInput with its defaults and with six digits and a strength test.
 */
import { useState } from 'react';
import { Text, View } from 'react-native';
import { AppStyles } from '#/app/theme';
import { PinInput } from '#/ui/kit';
import type { Examples } from '../show-examples';

function Checking() {
  // Overwritten when onFinish runs. The code is dropped and just its strength is reported, so the
  // digits never reach the screen here.
  const [report, setReport] = useState('Nothing yet');
  return (
    <View style={AppStyles.gapExtraSml}>
      <PinInput
        autoFocus={false}
        checkStrength
        codeLength={6}
        onFinish={(_, isStrong) => setReport(isStrong ? 'A strong code' : 'A weak code')}
      />
      <Text style={AppStyles.subtext} testID="report">
        {report}
      </Text>
    </View>
  );
}

export const examples: Examples = {
  'Four digits': () => <PinInput />,
  'Six digits, tested': Checking,
};
