/**
 * The first screen that a new user sees.
 */
import { Component } from 'react';
import { Navigator } from '#/app/navigation/navigator';
import { AppSizes, AppStyles, StyleService } from '#/app/theme';
import { AppScreens } from '#/base/constants';
import { Texts } from '#/base/localize/texts';
import { Button } from '#/ui/kit';
import { SetupExplanation } from './setup-explanation';
import { SetupFrame } from './setup-frame';

/**
 * Keeps no state: the button in the footer is the way on, and it pushes the passcode step.
 */
export class OnboardingView extends Component {
  static screenName = AppScreens.Onboarding;

  onFinish = (): void => {
    Navigator.push(AppScreens.Setup.Passcode);
  };

  override render() {
    // The footer of `SetupFrame` is a row, so the button needs `flex1` to fill its width.
    const start = (
      <Button label={Texts.t('global.start')} onPress={this.onFinish} style={AppStyles.flex1} testID="start-button" />
    );
    // The picture is wider here than the default of `SetupExplanation`: on a screen 400 wide it
    // gets 400 * 0.85 = 340.
    return (
      <SetupFrame footer={start} testID="onboarding-view" title={Texts.t('onboarding.v2main1')}>
        <SetupExplanation
          picture={StyleService.getImageIfLightModeIfDarkMode('PhonesLight', 'PhonesDark')}
          pictureWidth={AppSizes.screen.width * 0.85}
          text={Texts.t('onboarding.v2main2')}
        />
      </SetupFrame>
    );
  }
}
