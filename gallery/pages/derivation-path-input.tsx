/*
 * Shows DerivationPathInput above a line that repeats what it last reported.
 */
import { useState } from 'react';
import { Text, View } from 'react-native';
import { AppStyles } from '#/app/theme';
import { DerivationPathInput } from '#/ui/kit';
import type { Examples } from '../show-examples';

function Reporting() {
  // Replaced on the first onChange. The level values are joined in property order, so 1, 2 and 3
  // read "1/2/3".
  const [path, setPath] = useState('Nothing yet');
  return (
    <View style={AppStyles.gapExtraSml}>
      <DerivationPathInput autoFocus onChange={(levels) => setPath(Object.values(levels).join('/'))} />
      <Text style={AppStyles.subtext} testID="report">
        {path}
      </Text>
    </View>
  );
}

export const examples: Examples = { 'Three levels': Reporting };
