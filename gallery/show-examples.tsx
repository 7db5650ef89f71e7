/*
 * Draws the examples of all given pages into one scrolling view, each under its title. The page is
 * prepared and the fonts are loaded first, then the theme is set, and rendering comes last.
 */
import type { ComponentType } from 'react';
import type { Root } from 'react-dom/client';
import { ScrollView, Text, View } from 'react-native';
import { AppStyles, StyleService } from '#/app/theme';
import { loadFonts } from '#/platform/fonts';
import { beginPage, preparePage } from '#/platform/frame';

/** The examples of one page by title. Each page exports them as `examples`. */
export type Examples = Record<string, ComponentType>;

type Page = readonly [name: string, examples: Examples];

export async function showExamples(root: Root, pages: Page[], theme: string): Promise<void> {
  if (!beginPage()) return;
  // Both run at once. If either fails, the returned promise rejects and nothing is drawn.
  await Promise.all([preparePage(), loadFonts()]);
  // Must come before the next lines, which read the dark mode and the background colour from the
  // service.
  StyleService.setTheme(theme);
  document.documentElement.style.colorScheme = StyleService.isDarkMode() ? 'dark' : 'light';
  root.render(
    <ScrollView
      contentContainerStyle={[AppStyles.paddingSml, AppStyles.gap]}
      style={{ height: '100%', backgroundColor: StyleService.value('$background') }}
    >
      {pages.flatMap(([name, examples]) =>
        Object.entries(examples).map(([title, Example]) => (
          <View key={`${name} ${title}`} style={AppStyles.gapExtraSml} testID={title}>
            <Text style={[AppStyles.smalltext, AppStyles.colorGrey]}>{title}</Text>
            <Example />
          </View>
        )),
      )}
    </ScrollView>,
  );
}
