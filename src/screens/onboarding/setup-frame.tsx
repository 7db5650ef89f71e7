/**
 * What all screens of the first run stand on: the background, the logo, their own content and a row of buttons.
 */
import type { ReactNode } from 'react';
import { Image, ImageBackground, SafeAreaView, View } from 'react-native';
import { StyleService } from '#/app/theme';
import { Footer } from '#/ui/kit';
import { AppStyles } from '#/ui/kit/theme';
import { OnboardingStyles } from './styles';

export interface SetupFrameProps {
  children: ReactNode;
  footer: ReactNode;
  testID: string;
}

export function SetupFrame({ children, footer, testID }: SetupFrameProps) {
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
        <View style={[AppStyles.flex1, AppStyles.centerAligned, AppStyles.centerContent, AppStyles.paddingHorizontal]}>
          {children}
        </View>
        <Footer safeArea style={[AppStyles.row, AppStyles.gapExtraSml]}>
          {footer}
        </Footer>
      </ImageBackground>
    </SafeAreaView>
  );
}
