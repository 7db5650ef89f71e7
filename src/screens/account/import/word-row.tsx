/**
 * One word of a mnemonic. Only the word that people are typing can be seen. Its field is a password field, so that
 * screen readers and the browser don't get the word.
 */
import { type Ref, useState } from 'react';
import { type NativeSyntheticEvent, Text, TextInput, type TextInputKeyPressEventData, View } from 'react-native';
import { Localize } from '#/base/localize';
import { asFirst } from '#/platform/navigation/elements';
import { wordsIn } from './secret-forms';
import { styles } from './styles';

interface WordRowProps {
  ref: Ref<TextInput>;
  /** The number of the row, beginning with 1. */
  number: number;
  word: string;
  /** Gets several words when people paste a whole sentence. */
  onChange: (words: string[]) => void;
  /** Moves to the next row. Without it, the return key ends typing. */
  onNext?: () => void;
}

export function WordRow({ ref, number, word, onChange, onNext }: WordRowProps) {
  const [isFocused, setIsFocused] = useState(false);
  const take = (text: string) => {
    const words = wordsIn(text);
    // Ignores a space that gets into the middle of a word.
    if (words.join('') !== word) onChange(words);
    // People type a space after a word to go on to the next one.
    if (words.length === 1 && /\S\s$/.test(text)) onNext?.();
  };
  /**
   * Keeps the space out of the field if the keyboard reports its keys. If `take` removed the space afterwards, a screen
   * reader would come back to this field.
   */
  const takeKey = (event: NativeSyntheticEvent<TextInputKeyPressEventData>) => {
    if (event.nativeEvent.key !== ' ' || !word || !onNext) return;
    event.preventDefault();
    onNext();
  };
  const isFirst = number === 1;
  // The focus starts in the first field, so a screen reader hasn't said the question yet.
  const question = isFirst ? `${Localize.t('account.pleaseEnterYourMnemonic')} ` : '';
  return (
    <View style={[styles.word, isFocused && styles.wordFocused]}>
      <Text style={styles.wordNumber}>#{number}</Text>
      <TextInput
        {...(isFirst && asFirst())}
        accessibilityLabel={`${question}#${number}`}
        autoCapitalize="none"
        autoComplete="off"
        autoCorrect={false}
        blurOnSubmit={onNext ? false : undefined}
        onBlur={() => setIsFocused(false)}
        onChangeText={take}
        onFocus={() => setIsFocused(true)}
        onKeyPress={takeKey}
        onSubmitEditing={onNext}
        ref={ref}
        returnKeyType={onNext ? 'next' : 'done'}
        secureTextEntry
        // Selects a word that was typed earlier, so that people replace it when they type.
        selectTextOnFocus={word !== ''}
        style={[styles.wordField, isFocused && styles.wordFieldFocused]}
        value={word}
      />
      {isFocused && (
        <Text aria-hidden numberOfLines={1} style={styles.wordLetters}>
          {word}
        </Text>
      )}
    </View>
  );
}
