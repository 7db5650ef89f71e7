/**
 * The frame of all steps of the first run: background, logo, title and buttons. These keep their place from step to
 * step.
 */
import type { ReactNode } from 'react';
import { Image, ImageBackground, SafeAreaView, Text, View } from 'react-native';
import { AppStyles, StyleService } from '#/app/theme';
import { Footer } from '#/ui/kit';
import { OnboardingStyles } from './styles';

interface SetupFrameProps {
  title: string;
  children: ReactNode;
  footer: ReactNode;
  testID: string;
}

export function SetupFrame({ title, children, footer, testID }: SetupFrameProps) {
  return (
    <SafeAreaView style={AppStyles.container} testID={testID}>
      <ImageBackground
        imageStyle={OnboardingStyles.backgroundImageStyle}
        source={StyleService.getImageIfLightModeIfDarkMode('BackgroundPatternLight', 'BackgroundPattern')}
        style={OnboardingStyles.container}
      >
        <View style={AppStyles.centerAligned}>
          <Image source={StyleService.getImage('KelvoLogo')} style={OnboardingStyles.logo} />
        </View>
        <View style={[AppStyles.flex1, AppStyles.centerAligned, AppStyles.paddingHorizontal]}>
          {/* With a new key, the heading is a new element: screen readers don't read a focused one again. */}
          <Text accessibilityRole="header" key={title} style={[AppStyles.h5, AppStyles.textCenterAligned]}>
            {title}
          </Text>
          {children}
        </View>
        <Footer safeArea style={[AppStyles.row, AppStyles.gapExtraSml]}>
          {footer}
        </Footer>
      </ImageBackground>
    </SafeAreaView>
  );
}
