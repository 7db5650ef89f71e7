/**
 * Shown in place of an empty list: a picture, a sentence, and a button to go on.
 */
import { Image, type StyleProp, Text, View, type ViewStyle } from 'react-native';
import { AppStyles, type ImageName, StyleService } from '#/app/theme';
import { Button, type ButtonProps } from '#/ui/kit/button/button';

export interface EmptyStateProps {
  /** Drawn in its form for the current theme. */
  image?: ImageName;
  text: string;
  button?: ButtonProps;
  style?: StyleProp<ViewStyle>;
  testID?: string;
}

export function EmptyState({ image, text, button, style, testID }: EmptyStateProps) {
  return (
    <View style={[styles.container, style]} testID={testID}>
      {image ? <Image source={StyleService.getImage(image)} style={[AppStyles.emptyIcon, styles.image]} /> : null}
      <Text style={[AppStyles.p, styles.text]}>{text}</Text>
      {button ? <Button nonBlock {...button} /> : null}
    </View>
  );
}

const styles = StyleService.create({
  container: { alignItems: 'center', alignSelf: 'stretch', gap: 20, paddingVertical: 30 },
  image: { marginBottom: 0 },
  text: { maxWidth: 280, textAlign: 'center', color: '$textSecondary' },
});
