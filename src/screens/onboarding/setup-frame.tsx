/**
 * What all steps of the first run are built on: the background, the logo, a title, and a row of buttons. All of it keeps
 * its place from step to step; only what lies between changes.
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
          {/* A new one for each title: a heading that has the focus already wouldn't be read again. */}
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
