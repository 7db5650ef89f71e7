/**
 * A sentence and a picture that explain a step of the first run.
 */
import { Image, type ImageURISource, Text, View } from 'react-native';
import { AppSizes, AppStyles } from '#/app/theme';
import { OnboardingStyles } from './styles';

interface SetupExplanationProps {
  text: string;
  picture: ImageURISource;
  pictureWidth?: number;
}

/**
 * The picture gets the height that the text leaves, because its container grows and the image
 * fills it. `contain` keeps its proportions, so `pictureWidth` is an upper limit and the visible
 * picture can be narrower.
 */
export function SetupExplanation({ text, picture, pictureWidth = AppSizes.screen.widthHalf }: SetupExplanationProps) {
  return (
    <>
      <Text style={[AppStyles.p, OnboardingStyles.explanation]}>{text}</Text>
      <View style={OnboardingStyles.picture}>
        <Image source={picture} style={{ width: pictureWidth, height: '100%', resizeMode: 'contain' }} />
      </View>
    </>
  );
}
