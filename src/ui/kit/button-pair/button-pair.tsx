/**
 * The two buttons at the end of a step: a quiet one to go back, and a blue one to go on. The return key presses the
 * blue one, too.
 */
import { View } from 'react-native';
import { StyleService } from '#/app/theme';
import { Localize } from '#/base/localize';
import { Button, type ButtonProps } from '#/ui/kit/button/button';
import { SubmitButton } from '#/ui/kit/button/submit-button';

export interface ButtonPairProps {
  /** Without other props, the button says "Back" and has a chevron. */
  back: ButtonProps;
  /** Without other props, the button says "Next" and has a chevron. */
  next: ButtonProps;
}

export function ButtonPair({ back, next }: ButtonPairProps) {
  return (
    <View style={styles.row}>
      <View style={styles.back}>
        <Button icon="IconChevronLeft" label={Localize.t('global.back')} light style={styles.button} {...back} />
      </View>
      <View style={styles.next}>
        <SubmitButton
          icon="IconChevronRight"
          iconPosition="right"
          label={Localize.t('global.next')}
          style={styles.button}
          {...next}
        />
      </View>
    </View>
  );
}

const styles = StyleService.create({
  row: { flexDirection: 'row', alignSelf: 'stretch', gap: 10 },
  back: { flex: 2 },
  next: { flex: 3 },
  // Leaves enough room for languages with a longer word than "Back".
  button: { paddingHorizontal: 10 },
});
