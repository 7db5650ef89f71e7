/**
 * A field with its caption above it. If something is wrong, an error appears below it.
 */
import { type ReactNode, useContext } from 'react';
import { type StyleProp, Text, View, type ViewStyle } from 'react-native';
import { AppSizes, AppStyles, StyleService } from '#/app/theme';
import { Caption } from '#/ui/kit/caption/caption';
import { CloseFields } from './close-fields';
import { FieldCaption } from './field-caption';

export interface FormFieldProps {
  caption: string;
  /** Drawn at the end of the caption's line, for example a small button. */
  action?: ReactNode;
  error?: string;
  style?: StyleProp<ViewStyle>;
  testID?: string;
  /** The field itself. */
  children: ReactNode;
}

export function FormField({ caption, action, error, style, testID, children }: FormFieldProps) {
  return (
    <View style={[styles.field, useContext(CloseFields) && styles.close, style]} testID={testID}>
      <Caption action={action} label={caption} />
      <FieldCaption value={caption}>{children}</FieldCaption>
      {/* This view is always there, because a screen reader only says new text in a place that it already knows. */}
      <View aria-live="polite">
        {error ? <Text style={[AppStyles.subtext, AppStyles.colorRed, styles.error]}>{error}</Text> : null}
      </View>
    </View>
  );
}

const styles = StyleService.create({
  field: { alignSelf: 'stretch', marginBottom: AppSizes.paddingMid },
  close: { marginBottom: 10 },
  error: { marginTop: 5 },
});
