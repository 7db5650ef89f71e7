/**
 * What stands in the card of an outcome: facts under their names, with a rule between them, and a way to copy.
 */
import { Text, View } from 'react-native';
import { copyText } from '#/app/dialogs/copy-text';
import { AppFonts, AppStyles, StyleService } from '#/app/theme';
import { Localize, type TranslationKey } from '#/base/localize';

import { Button, Caption, HorizontalLine } from '#/ui/kit';

interface Fact {
  caption: TranslationKey;
  text: string;
  /** A code or a hash. It isn't read aloud by itself. */
  isMono?: boolean;
}

export interface OutcomeDetailsProps {
  facts: Fact[];
  /** What the button copies, and what is said then. */
  copy?: { text: string; done: TranslationKey };
}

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
