/**
 * A list of the themes, each with a sample.
 */
import { Text, View } from 'react-native';
import { AppColors, AppFonts, AppSizes, StyleService, type ThemeName } from '#/app/theme';
import { Localize } from '#/base/localize';
import { RadioButton } from '#/ui/kit';

/** The names of the themes, and the colours of their samples. */
const themes = {
  light: { title: 'global.default', ground: AppColors.white, ink: AppColors.black },
  dark: { title: 'global.dark', ground: AppColors.themeDark, ink: AppColors.white },
  moonlight: { title: 'global.moonlight', ground: AppColors.themeMoonlight, ink: AppColors.silver },
  royal: { title: 'global.royal', ground: AppColors.themeRoyal, ink: AppColors.white },
} as const satisfies Record<ThemeName, object>;

interface ThemeChoiceProps {
  /** The stored theme. */
  chosen: string;
  /** `true` offers only dark themes. */
  isDarkOnly: boolean;
  /**
   * Not called for the theme that is already checked, so a press on it doesn't save or render
   * anything again.
   */
  onChoose: (name: ThemeName) => void;
}

/**
 * Keeps no state: the checked button follows from `chosen`, so a press shows as a new choice once
 * the parent passes another value.
 */
export function ThemeChoice({ chosen, isDarkOnly, onChoose }: ThemeChoiceProps) {
  // The order is that of the keys in `themes`. With `isDarkOnly`, the list is `dark`, `moonlight`,
  // `royal`.
  const offered = (Object.keys(themes) as ThemeName[]).filter((name) => !isDarkOnly || name !== 'light');
  return (
    <View style={styles.list}>
      {offered.map((name) => {
        const { title, ground, ink } = themes[name];
        // The stored name may have capitals, while the keys are lower case: `Dark` becomes `dark`
        // and matches.
        const checked = chosen.toLowerCase() === name;
        // The sample lies over the button as a sibling. It lets touches through, so a press on it
        // still chooses the theme, and screen readers skip it because the label already names the
        // theme.
        return (
          <View key={name}>
            <RadioButton
              checked={checked}
              description={Localize.t(`settings.${name}ThemeDescription`)}
              label={Localize.t(title)}
              lessVerticalPadding
              onPress={() => !checked && onChoose(name)}
              style={styles.choice}
              testID={`theme-${name}`}
            />
            <View aria-hidden pointerEvents="none" style={[styles.sample, { backgroundColor: ground }]}>
              <Text style={[styles.letters, { color: ink }]}>Aa</Text>
            </View>
          </View>
        );
      })}
    </View>
  );
}

/**
 * Shared by the sample and by the padding of the button, so that they grow together.
 */
const sampleSize = AppSizes.scale(39);

/**
 * The padding keeps the text of the button clear of the sample. At a size of 39, the sample takes
 * 17 + 39 = 56 from the right edge, and the padding is 59. The sample starts at half the height,
 * and the negative margin of 19.5 moves it up by half its size, which centres it.
 */
const styles = StyleService.create({
  list: { gap: 10, marginVertical: 10 },
  choice: { marginBottom: 0, paddingRight: sampleSize + 20 },
  sample: {
    position: 'absolute',
    right: 17,
    top: '50%',
    width: sampleSize,
    height: sampleSize,
    marginTop: -sampleSize / 2,
    alignItems: 'center',
    justifyContent: 'center',
    borderColor: '$transparentContrast',
    borderRadius: 12,
    borderWidth: 1,
  },
  letters: { fontFamily: AppFonts.base.familyBold, fontSize: AppFonts.p.size },
});
