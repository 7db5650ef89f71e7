/**
 * A word of a mnemonic. Only the one that is being typed can be read.
 */
import { type Ref, useState } from 'react';
import { Text, TextInput, View } from 'react-native';
import { styles } from './styles';

export interface WordRowProps {
  ref: Ref<TextInput>;
  /** Counts from 1. */
  number: number;
  word: string;
  isLast: boolean;
  onChange: (word: string) => void;
  onSubmit: () => void;
}

export function WordRow({ ref, number, word, isLast, onChange, onSubmit }: WordRowProps) {
  const [isFocused, setIsFocused] = useState(false);
  return (
    <View style={[styles.word, isFocused && styles.wordFocused]}>
      <Text style={styles.wordNumber}>#{number}</Text>
      <TextInput
        accessibilityLabel={`#${number}`}
        autoCapitalize="none"
        autoComplete="off"
        autoCorrect={false}
        blurOnSubmit={isLast}
        keyboardType="visible-password"
        onBlur={() => setIsFocused(false)}
        onChangeText={(text) => onChange(text.replace(/\s+/g, ''))}
        onFocus={() => setIsFocused(true)}
        onSubmitEditing={onSubmit}
        ref={ref}
        returnKeyType={isLast ? 'done' : 'next'}
        secureTextEntry={!isFocused}
        style={styles.wordField}
        value={word}
      />
    </View>
  );
}
