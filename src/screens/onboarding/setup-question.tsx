/**
 * A step of the first run that people can skip. It has an explanation and the buttons "Maybe later" and "Yes".
 */
import { View } from 'react-native';
import { AppStyles, type ImageName, StyleService } from '#/app/theme';
import { Localize } from '#/base/localize';
import { Button } from '#/ui/kit';
import type { ButtonProps } from '#/ui/kit/button/button';
import { SetupExplanation } from './setup-explanation';
import { SetupFrame } from './setup-frame';

interface SetupQuestionProps {
  title: string;
  text: string;
  /**
   * A name and not a source: it is resolved with `StyleService` when the step is rendered.
   */
  picture: ImageName;
  /**
   * These props are spread after the defaults in the footer, so a step can replace the label or
   * the `testID` too, not only add a handler or a loading state.
   */
  later: ButtonProps;
  yes: ButtonProps;
  testID: string;
}

export function SetupQuestion({ title, text, picture, later, yes, testID }: SetupQuestionProps) {
  // Both wrappers have the same flex, so the buttons share the row of the footer equally, however
  // long their labels are.
  const footer = (
    <>
      <View style={AppStyles.flex1}>
        <Button label={Localize.t('global.maybeLater')} light numberOfLines={1} testID="skip-button" {...later} />
      </View>
      <View style={AppStyles.flex1}>
        <Button label={Localize.t('global.yes')} numberOfLines={1} testID="yes-button" {...yes} />
      </View>
    </>
  );
  return (
    <SetupFrame footer={footer} testID={testID} title={title}>
      <SetupExplanation picture={StyleService.getImage(picture)} text={text} />
    </SetupFrame>
  );
}
