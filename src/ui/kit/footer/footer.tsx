/**
 * The bar with the main buttons at the bottom of a screen.
 */
import { Component, type ReactNode } from 'react';
import { type StyleProp, StyleSheet, View, type ViewStyle } from 'react-native';
import { AppSizes } from '#/app/theme';
import { HasBottomNotch } from '#/base/device';

export interface FooterProps {
  children?: ReactNode;
  style?: StyleProp<ViewStyle>;
  /** Keeps the buttons away from the notch at the bottom of the phone. */
  safeArea?: boolean;
  /** `true` hides the footer at the start. After that, only `show` and `hide` have an effect. */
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
