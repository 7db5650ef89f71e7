/**
 * The present theme, and style sheets that follow it.
 *
 * A sheet is written once, with references such as "$background". The service returns a sheet with their values, and
 * updates the same object whenever the theme changes. So read a style from its sheet each time you draw.
 */
import { Appearance, type ImageStyle, StyleSheet, type TextStyle, type ViewStyle } from 'react-native';
import { handDownColors } from '#/platform/colors';
import type { Core } from '#/storage/models/core';
import { CoreRepository } from '#/storage/repositories';
import { ColorsTheme, type ThemeName } from './colors';
import { type ImageName, Images } from './images';
import { type ColorReference, colorsOf } from './inks';

type Style = (ViewStyle | TextStyle | ImageStyle) & {
  /** Stops browsers from scrolling while something is dragged. */
  touchAction?: 'none';
  /** Keeps browsers from finding and copying a text that is only measured. */
  visibility?: 'hidden';
};

/** Makes the compiler report references to colours that don't exist. */
type Checked<Value> = Value extends ColorReference
  ? Value
  : Value extends `$${string}`
    ? { 'There is no such colour': Value }
    : Value;
/** A value that depends on the theme. A style sheet, `value` or `ink` resolves it. */
type Choice<Value> = Value & { readonly choice: true };
type CheckedSheet<Names> = {
  [Name in keyof Names]: { [Property in keyof Names[Name]]: Checked<Names[Name][Property]> };
};

const choiceStart = '$(';

class StyleServiceClass {
  readonly hairlineWidth = StyleSheet.hairlineWidth;
  private themeName: ThemeName = 'light';
  private currentStyle = colorsOf('light');
  /** All sheets, with the definitions from which they were made. */
  private readonly styleDefinitions = new Map<Record<string, unknown>, Record<string, unknown>>();

  constructor() {
    handDownColors(this.currentStyle);
  }

  /** Uses the theme that the user has chosen, or that of the system during the first run. */
  async initialize(settings?: Pick<Core, 'initialized' | 'theme' | 'themeAutoSwitch'>): Promise<void> {
    const system = Appearance.getColorScheme();
    const reported = system === 'light' || system === 'dark' ? system : undefined;
    if (!settings?.initialized) {
      if (reported) CoreRepository.saveSettings({ theme: reported });
      return this.setTheme(reported ?? 'light');
    }
    const saved = settings.theme?.toLowerCase() || 'light';
    if (!settings.themeAutoSwitch || !reported) return this.setTheme(saved);
    this.setTheme(reported === 'dark' && saved !== 'light' ? saved : reported);
  }

  /** Ignores unknown names. */
  setTheme(name: string): void {
    if (name === this.themeName || !isThemeName(name)) return;
    this.themeName = name;
    this.currentStyle = colorsOf(name);
    handDownColors(this.currentStyle);
    for (const [sheet, definition] of this.styleDefinitions) Object.assign(sheet, this.resolve(definition));
  }

  getCurrentTheme(): ThemeName {
    return this.themeName;
  }

  isDarkMode(): boolean {
    return this.themeName !== 'light';
  }

  create<const Names extends Record<string, Style>>(definition: Names & CheckedSheet<Names>): Names {
    const sheet = this.resolve(definition);
    this.styleDefinitions.set(sheet, definition);
    // Each value was replaced by one of the same type.
    return sheet as Names;
  }

  /**
   * Returns the value of a reference such as "$blue", or of a choice made by `select`. All other values are returned
   * unchanged.
   */
  value(reference: ColorReference): string;
  value<Value>(choice: Choice<Value>): Value;
  value<const Value>(value: Value & Checked<Value>): Value;
  value(value: unknown): unknown {
    const chosen = this.choose(value);
    return isReference(chosen) ? this.currentStyle[chosen.slice(1)] : chosen;
  }

  /** Does the same for the colour of a text or icon. It returns a shade that is easy to read in this theme. */
  ink(reference: ColorReference): string;
  ink<Value>(choice: Choice<Value>): Value;
  ink<const Value>(value: Value & Checked<Value>): Value;
  ink(value: unknown): unknown {
    const chosen = this.choose(value);
    return isReference(chosen) ? (this.value(`${chosen}Ink`) ?? this.value(chosen)) : chosen;
  }

  /** Makes a choice between a value for the light theme and one for all other themes. Use it in a style sheet. */
  select<const Value>(choice: { light: Value; dark: Value }): Choice<Value> {
    const text: unknown = `${choiceStart}${JSON.stringify(choice)})`;
    // Only this service knows the real type of a choice.
    return text as Choice<Value>;
  }

  private choose(value: unknown): unknown {
    if (typeof value !== 'string' || !value.startsWith(choiceStart)) return value;
    const choice = JSON.parse(value.slice(choiceStart.length, -1));
    return this.isDarkMode() ? choice.dark : choice.light;
  }

  /** Resolves all values of a style. Text and icons get a shade that is easy to read. */
  applyTheme<Value>(style: Value): Value {
    if (typeof style !== 'object' || !style) return style;
    const entries = Object.entries(style).map(([property, value]) => [
      property,
      property === 'color' || property === 'tintColor' ? this.ink(value) : this.value(value),
    ]);
    return Object.fromEntries(entries);
  }

  private resolve(definition: Record<string, unknown>): Record<string, unknown> {
    return Object.fromEntries(Object.entries(definition).map(([name, style]) => [name, this.applyTheme(style)]));
  }

  /** Returns the picture, or its variant for dark themes. */
  getImage(name: ImageName): { uri: string } {
    return this.getImageIfLightModeIfDarkMode(name, `${name}Light` as ImageName);
  }

  getImageIfLightModeIfDarkMode(light: ImageName, dark: ImageName): { uri: string } {
    return (this.isDarkMode() && Images[dark]) || Images[light];
  }

  /** The colours between which the background behind a sliding panel changes. */
  getBackdropInterpolateColor(): [string, string] {
    return this.themeName === 'dark' || this.themeName === 'moonlight'
      ? ['rgba(50,50,50,0)', 'rgba(50,50,50,0.7)']
      : ['rgba(0,0,0,0)', 'rgba(0,0,0,0.8)'];
  }
}

const isReference = (value: unknown): value is string => typeof value === 'string' && value.startsWith('$');

const isThemeName = (name: string): name is ThemeName => Object.hasOwn(ColorsTheme, name);

export const StyleService = new StyleServiceClass();
