/**
 * The top of a sheet or a dialog, with its title and one small button.
 */
import type { ReactNode } from 'react';
import { Text, View } from 'react-native';
import { AppSizes, AppStyles, StyleService } from '#/app/theme';
import { Button, type ButtonProps } from '#/ui/kit/button/button';

export interface SheetHeaderProps {
  title: string;
  /** Shows the title in its full size, on as many lines as it needs. */
  isWhole?: boolean;
  button?: Pick<
    ButtonProps,
    'label' | 'icon' | 'onPress' | 'isDisabled' | 'isLoading' | 'accessibilityLabel' | 'testID'
  >;
  /** Drawn below the title, for example the name of the network. */
  children?: ReactNode;
}

/** Enlarges the button for fingers, because a button with only a cross is too small. */
const aroundButton = { top: 10, bottom: 10, left: 10, right: 10 };

export function SheetHeader({ title, isWhole = false, button, children }: SheetHeaderProps) {
  return (
    <View style={styles.row}>
      <View style={styles.title}>
        <Text
          accessibilityRole="header"
          adjustsFontSizeToFit={!isWhole}
          minimumFontScale={0.7}
          numberOfLines={isWhole ? undefined : 1}
          style={AppStyles.h5}
        >
          {title}
        </Text>
        {children}
      </View>
      {button ? (
        <Button hitSlop={aroundButton} light numberOfLines={1} roundedSmall style={styles.button} {...button} />
      ) : null}
    </View>
  );
}

const styles = StyleService.create({
  row: {
    flexDirection: 'row',
    alignItems: 'center',
    alignSelf: 'stretch',
    gap: 10,
    marginBottom: AppSizes.paddingMid,
  },
  title: { flex: 1, minWidth: 0 },
  // The label of the button shrinks before the title is cut off.
  button: { maxWidth: '60%' },
});
