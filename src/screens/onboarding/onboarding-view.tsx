/**
 * The first thing that a new user sees.
 */
import { Component } from 'react';
import { Image, Text } from 'react-native';
import { Navigator } from '#/app/navigation/navigator';
import { AppSizes, StyleService } from '#/app/theme';
import { AppScreens } from '#/base/constants';
import { Localize } from '#/base/localize';
import { Button, Spacer } from '#/ui/kit';
import { AppStyles } from '#/ui/kit/theme';
import { SetupFrame } from './setup-frame';

export class OnboardingView extends Component {
  static screenName = AppScreens.Onboarding;

  onFinish = (): void => {
    Navigator.push(AppScreens.Setup.Passcode);
  };

  override render() {
    const start = (
      <Button
        label={Localize.t('global.start')}
        onPress={this.onFinish}
        style={AppStyles.flex1}
        testID="start-button"
      />
    );
    return (
      <SetupFrame footer={start} testID="onboarding-view">
        <Text style={[AppStyles.h5, AppStyles.textCenterAligned]}>{Localize.t('onboarding.v2main1')}</Text>
        <Spacer size={15} />
        <Text style={[AppStyles.p, AppStyles.textCenterAligned]}>{Localize.t('onboarding.v2main2')}</Text>
        <Spacer size={20} />
        <Image source={StyleService.getImageIfLightModeIfDarkMode('PhonesLight', 'PhonesDark')} style={phones} />
      </SetupFrame>
    );
  }
}

const phones = { width: AppSizes.screen.width * 0.9, flex: 1, resizeMode: 'contain' } as const;
