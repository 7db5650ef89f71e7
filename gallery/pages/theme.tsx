/*
 * Shows the text styles and colours of the app, and a live change of its theme. `Switching` sets
 * the theme in the shared `StyleService` and repeats the name in React state, because that state
 * is what makes the example draw again.
 */
import { useState } from 'react';
import { Text, View } from 'react-native';
import { AppStyles, ColorsTheme, StyleService, type ThemeName } from '#/app/theme';
import { Avatar, Button, InfoMessage, RadioButton } from '#/ui/kit';
import type { Examples } from '../show-examples';

/**
 * `Object.keys` returns plain strings, so the cast restores the type that `choose` needs.
 */
const themes = Object.keys(ColorsTheme) as ThemeName[];
const fonts = ['h1', 'h2', 'h3', 'h4', 'h5', 'p', 'pbold', 'baseText', 'subtext', 'smalltext', 'monoSubText'] as const;
const accents = ['colorBlue', 'colorGreen', 'colorOrange', 'colorRed', 'colorGrey', 'colorSilver'] as const;

function Switching() {
  const [theme, setTheme] = useState(StyleService.getCurrentTheme());
  // The draw that follows the state change reads `$background` from `StyleService`, so the service
  // must have the new theme by then. The page around this example got its background once, in
  // `showExamples`, and isn't redrawn here. That is why the example paints its own.
  const choose = (name: ThemeName) => {
    StyleService.setTheme(name);
    setTheme(name);
  };
  return (
    <View style={[AppStyles.paddingSml, AppStyles.gapExtraSml, { backgroundColor: StyleService.value('$background') }]}>
      <View accessibilityRole="radiogroup">
        {themes.map((name) => (
          <RadioButton
            checked={name === theme}
            key={name}
            label={name}
            lessVerticalPadding
            onPress={choose}
            value={name}
          />
        ))}
      </View>
      <Avatar />
      <Button label="Follows the theme" light testID="follower" />
      <InfoMessage label="So does this." type="info" />
    </View>
  );
}

export const examples: Examples = {
  Fonts: () => (
    <View>
      {fonts.map((font) => (
        <Text key={font} style={AppStyles[font]}>
          {font}
        </Text>
      ))}
    </View>
  ),
  Inks: () => (
    <View>
      {accents.map((color) => (
        <Text key={color} style={[AppStyles.p, AppStyles[color]]}>
          {color}
        </Text>
      ))}
    </View>
  ),
  'A change of theme': Switching,
};
