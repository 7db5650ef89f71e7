/**
 * The content of a result's card: texts with captions, and a button that copies one of them.
 */
import { Text, View } from 'react-native';
import { copyText } from '#/app/dialogs/copy-text';
import { AppFonts, AppStyles, StyleService } from '#/app/theme';
import { Localize, type TranslationKey } from '#/base/localize';
import { Button, Caption, HorizontalLine } from '#/ui/kit';

interface Fact {
  caption: TranslationKey;
  text: string;
  /** `true` for a code or a hash. Screen readers don't announce it. */
  isMono?: boolean;
}

export interface OutcomeDetailsProps {
  facts: Fact[];
  /** The text that the button copies, and the message after that. */
  copy?: { text: string; done: TranslationKey };
}

/** The texts that screen readers announce. */
export const wordsOf = ({ facts }: OutcomeDetailsProps): string[] =>
  facts.filter(({ isMono }) => !isMono).map(({ caption, text }) => `${Localize.t(caption)}: ${text}`);

export function OutcomeDetails({ facts, copy }: OutcomeDetailsProps) {
  return (
    <>
      {facts.map(({ caption, text, isMono }, index) => (
        <View key={caption}>
          {index > 0 ? <HorizontalLine height={1} style={styles.rule} /> : null}
          <Caption label={`${Localize.t(caption)}:`} />
          <Text selectable style={isMono ? styles.code : AppStyles.p}>
            {text}
          </Text>
        </View>
      ))}
      {copy ? (
        <Button
          icon="IconClipboard"
          label={Localize.t('global.copy')}
          light
          onPress={() => void copyText(copy.text, Localize.t(copy.done))}
          roundedSmall
          style={styles.copyButton}
          testID="copy-button"
        />
      ) : null}
    </>
  );
}

const styles = StyleService.create({
  code: { fontFamily: AppFonts.base.familyMonoBold, fontSize: AppFonts.subtext.size, color: '$textPrimary' },
  rule: { marginVertical: 15 },
  copyButton: { alignSelf: 'center', marginTop: 20 },
});
