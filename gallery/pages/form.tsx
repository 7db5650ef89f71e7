/*
 * Puts a column of labelled text fields into a KeyboardAwareScrollView, with all their texts in
 * one record.
 */
import { useState } from 'react';
import { Text, View } from 'react-native';
import { AppSizes, AppStyles } from '#/app/theme';
import { KeyboardAwareScrollView, TextInput } from '#/ui/kit';
import type { Examples } from '../show-examples';

const labels = ['Name', 'Address', 'Destination tag', 'Amount', 'Reference', 'Memo'];

function Form() {
  // Keyed by label and empty at first, so `?? ''` supplies a string before anything is typed. Each
  // change copies the record, or the other fields would lose their text.
  const [texts, setTexts] = useState<Record<string, string>>({});
  // The fixed height bounds the scroll view; otherwise it could grow with its content.
  return (
    <View style={{ height: AppSizes.screen.height - 80 }}>
      <KeyboardAwareScrollView contentContainerStyle={AppStyles.gapSml} testID="form">
        {labels.map((label) => (
          <View key={label} style={[AppStyles.gapExtraSml, { paddingBottom: 40 }]}>
            <Text style={[AppStyles.subtext, AppStyles.strong]}>{label}</Text>
            <TextInput
              accessibilityLabel={label}
              onChangeText={(text) => setTexts({ ...texts, [label]: text })}
              value={texts[label] ?? ''}
            />
          </View>
        ))}
      </KeyboardAwareScrollView>
    </View>
  );
}

export const examples: Examples = { 'Its fields stay above the keyboard': Form };
