/**
 * The foot of a step: a quiet way back and a blue way on, which the return key takes as well.
 */
import { View } from 'react-native';
import { StyleService } from '#/app/theme';
import { Localize } from '#/base/localize';
import { Button, type ButtonProps } from '#/ui/kit/button/button';
import { SubmitButton } from '#/ui/kit/button/submit-button';

export interface ButtonPairProps {
  /** Says "Back" and has a chevron unless told otherwise. */
  back: ButtonProps;
  /** Says "Next" and has a chevron unless told otherwise. */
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
  // Longer words than "Back" fit as well.
  button: { paddingHorizontal: 10 },
});
