/**
 * The bar at the top of a screen, with a back or close button, a title and an action.
 */
import type { ReactNode } from 'react';
import { type StyleProp, View, type ViewStyle } from 'react-native';
import { AppSizes } from '#/app/theme';
import { type HeaderPosition, HeaderSlot, type SlotContent } from './header-slot';
import { styles } from './styles';

export interface HeaderProps {
  leftComponent?: SlotContent | (() => ReactNode);
  centerComponent?: SlotContent | (() => ReactNode);
  rightComponent?: SlotContent | (() => ReactNode);
  /** The slot that gets most of the row's width. */
  placement?: HeaderPosition;
  backgroundColor?: string;
  containerStyle?: StyleProp<ViewStyle>;
}

export function Header({ placement = 'center', backgroundColor, containerStyle, ...slots }: HeaderProps) {
  const share = (position: HeaderPosition): number => {
    if (position === placement) return 3;
    return position === 'center' && !slots.centerComponent ? 0 : 1;
  };

  const slot = (position: HeaderPosition) => ({ position, share: share(position), isWide: position === placement });
  return (
    <View style={[styles.container, backgroundColor !== undefined && { backgroundColor }, containerStyle]}>
      <HeaderSlot content={slots.leftComponent} {...slot('left')} />
      <HeaderSlot content={slots.centerComponent} inset={placement !== 'center'} {...slot('center')} />
      <HeaderSlot content={slots.rightComponent} {...slot('right')} />
    </View>
  );
}

Header.Height = AppSizes.heightPercentageToDP(9);
