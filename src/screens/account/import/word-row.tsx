/**
 * A word of a mnemonic. Only the one that is being typed can be read, and that by eyes alone: its field stays hidden from
 * screen readers and from the browser.
 */
import { type Ref, useState } from 'react';
import { type NativeSyntheticEvent, Text, TextInput, type TextInputKeyPressEventData, View } from 'react-native';
import { Localize } from '#/base/localize';
import { asFirst } from '#/platform/navigation/elements';
import { wordsIn } from './secret-forms';
import { styles } from './styles';

interface WordRowProps {
  ref: Ref<TextInput>;
  /** Counts from 1. */
  number: number;
  word: string;
  /** Gets more than one where a whole sentence was pasted. */
  onChange: (words: string[]) => void;
  /** Without it the return key leads out of the rows. */
  onNext?: () => void;
}

export function WordRow({ ref, number, word, onChange, onNext }: WordRowProps) {
  const [isFocused, setIsFocused] = useState(false);
  const take = (text: string) => {
    const words = wordsIn(text);
    // A blank that slips into a word doesn't part it.
    if (words.join('') !== word) onChange(words);
    // Behind a word it is how people go on to the next.
    if (words.length === 1 && /\S\s$/.test(text)) onNext?.();
  };
  /** Where the keyboard tells its keys, the blank doesn't get in. Taken out again, it would have a screen reader come back. */
  const takeKey = (event: NativeSyntheticEvent<TextInputKeyPressEventData>) => {
    if (event.nativeEvent.key !== ' ' || !word || !onNext) return;
    event.preventDefault();
    onNext();
  };
  const isFirst = number === 1;
  // Whoever begins here has heard nothing else of the page.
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
        // Who comes back to a hidden word writes it anew.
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
