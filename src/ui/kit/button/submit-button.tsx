/**
 * The button that completes a form. The return key in a field of the same screen presses it, too.
 */
import { useEffect, useRef } from 'react';
import { StyleSheet, View } from 'react-native';
import { onFieldSubmit } from '#/platform/key-presses';
import { Button, type ButtonProps } from './button';

export function SubmitButton(button: ButtonProps) {
  const place = useRef<View>(null);
  useEffect(() => {
    const { isDisabled, isLoading, onPress } = button;
    const key = onFieldSubmit(
      () => place.current,
      () => !isDisabled && !isLoading && onPress?.(),
    );
    return () => key.remove();
  });
  return (
    <View ref={place} style={styles.place}>
      <Button {...button} />
    </View>
  );
}

const styles = StyleSheet.create({ place: { alignSelf: 'stretch' } });
