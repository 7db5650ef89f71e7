/**
 * The head of a sheet or a dialog: its title, and one small button.
 */
import type { ReactNode } from 'react';
import { Text, View } from 'react-native';
import { AppSizes, AppStyles, StyleService } from '#/app/theme';
import { Button, type ButtonProps } from '#/ui/kit/button/button';

export interface SheetHeaderProps {
  title: string;
  button?: Pick<
    ButtonProps,
    'label' | 'icon' | 'onPress' | 'isDisabled' | 'isLoading' | 'accessibilityLabel' | 'testID'
  >;
  /** Drawn below the title, such as the name of the network. */
  children?: ReactNode;
}

/** A cross alone is smaller than a finger. */
const aroundButton = { top: 10, bottom: 10, left: 10, right: 10 };

export function SheetHeader({ title, button, children }: SheetHeaderProps) {
  return (
    <View style={styles.row}>
      <View style={styles.title}>
        <Text
          accessibilityRole="header"
          adjustsFontSizeToFit
          minimumFontScale={0.7}
          numberOfLines={1}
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
  // Its label shrinks before the title is cut.
  button: { maxWidth: '60%' },
});
