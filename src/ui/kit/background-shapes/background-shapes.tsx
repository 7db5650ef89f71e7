/**
 * The background of a page, with soft shapes at its top. Light buttons on it get a colour that can be seen there.
 */
import type { ReactNode } from 'react';
import { ImageBackground, type StyleProp, type ViewStyle } from 'react-native';
import { AppStyles, StyleService } from '#/app/theme';
import { OnTint } from '#/ui/kit/on-tint';

export interface BackgroundShapesProps {
  style?: StyleProp<ViewStyle>;
  testID?: string;
  children?: ReactNode;
}

export function BackgroundShapes({ style, testID, children }: BackgroundShapesProps) {
  return (
    <ImageBackground
      imageStyle={AppStyles.BackgroundShapesWH}
      resizeMode="cover"
      source={StyleService.getImageIfLightModeIfDarkMode('BackgroundShapesLight', 'BackgroundShapes')}
      style={[AppStyles.container, style]}
      testID={testID}
    >
      <OnTint value={true}>{children}</OnTint>
    </ImageBackground>
  );
}
