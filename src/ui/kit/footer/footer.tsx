/**
 * The bar at the bottom of a screen that holds its main buttons.
 */
import { Component, type ReactNode } from 'react';
import { type StyleProp, StyleSheet, View, type ViewStyle } from 'react-native';
import { AppSizes } from '#/app/theme';
import { HasBottomNotch } from '#/base/device';

export interface FooterProps {
  children?: ReactNode;
  style?: StyleProp<ViewStyle>;
  /** Keeps the buttons clear of the phone's bottom notch. */
  safeArea?: boolean;
  /** The footer starts hidden; later only `show` and `hide` count. */
  hidden?: boolean;
}

export class Footer extends Component<FooterProps, { hidden: boolean }> {
  override state = { hidden: this.props.hidden ?? false };

  show(): void {
    this.setState({ hidden: false });
  }

  hide(): void {
    this.setState({ hidden: true });
  }

  override render() {
    const { children, style, safeArea } = this.props;
    if (this.state.hidden) return null;
    return <View style={[styles.container, safeArea && styles.safeArea, style]}>{children}</View>;
  }
}

const styles = StyleSheet.create({
  container: {
    width: AppSizes.screen.width,
    padding: AppSizes.paddingSml,
    alignItems: 'center',
    justifyContent: 'center',
  },
  safeArea: { paddingBottom: (HasBottomNotch() ? 34 : 10) + AppSizes.paddingExtraSml },
});
