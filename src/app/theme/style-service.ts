/**
 * The theme of the moment, and style sheets that follow it.
 *
 * A sheet is written once, with references such as "$background". The service gives back a sheet with their values, and
 * puts new values into that same object whenever the theme changes: take a style out of its sheet each time you draw.
 */
import { Appearance, type ImageStyle, StyleSheet, type TextStyle, type ViewStyle } from 'react-native';
import { handDownColors } from '#/platform/colors';
import type { Core } from '#/storage/models/core';
import { CoreRepository } from '#/storage/repositories';
import { ColorsTheme, type ThemeName } from './colors';
import { type ImageName, Images } from './images';
import { type ColorReference, colorsOf } from './inks';

/** `touchAction` "none" keeps a browser from scrolling with what is dragged. */
type Style = (ViewStyle | TextStyle | ImageStyle) & { touchAction?: 'none' };

/** Turns a reference to a colour that doesn't exist into an error of the compiler. */
type Checked<Value> = Value extends ColorReference
  ? Value
  : Value extends `$${string}`
    ? { 'There is no such colour': Value }
    : Value;
/** Stands for a value until a sheet, `value` or `ink` picks one. */
type Choice<Value> = Value & { readonly choice: true };
type CheckedSheet<Names> = {
  [Name in keyof Names]: { [Property in keyof Names[Name]]: Checked<Names[Name][Property]> };
};

const choiceStart = '$(';

class StyleServiceClass {
  readonly hairlineWidth = StyleSheet.hairlineWidth;
  private themeName: ThemeName = 'light';
  private currentStyle = colorsOf('light');
  /** Every sheet with the definition it is made from. */
  private readonly styleDefinitions = new Map<Record<string, unknown>, Record<string, unknown>>();

  constructor() {
    handDownColors(this.currentStyle);
  }

  /** Takes the user's theme, or on the first run the system's. */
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

  /** An unknown name changes nothing. */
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
    // Each value has been exchanged for one of its own kind.
    return sheet as Names;
  }

  /** The value behind a reference such as "$blue", or behind a choice made by `select`; any other value as it is. */
  value(reference: ColorReference): string;
  value<Value>(choice: Choice<Value>): Value;
  value<const Value>(value: Value & Checked<Value>): Value;
  value(value: unknown): unknown {
    const chosen = this.choose(value);
    return isReference(chosen) ? this.currentStyle[chosen.slice(1)] : chosen;
  }

  /** The same for the colour of a text or an icon: the shade of it that can be read in this theme. */
  ink(reference: ColorReference): string;
  ink<Value>(choice: Choice<Value>): Value;
  ink<const Value>(value: Value & Checked<Value>): Value;
  ink(value: unknown): unknown {
    const chosen = this.choose(value);
    return isReference(chosen) ? (this.value(`${chosen}Ink`) ?? this.value(chosen)) : chosen;
  }

  /** A value for the light theme and one for all others, for use in a sheet. */
  select<const Value>(choice: { light: Value; dark: Value }): Choice<Value> {
    const text: unknown = `${choiceStart}${JSON.stringify(choice)})`;
    // Nobody looks into it before it is resolved.
    return text as Choice<Value>;
  }

  private choose(value: unknown): unknown {
    if (typeof value !== 'string' || !value.startsWith(choiceStart)) return value;
    const choice = JSON.parse(value.slice(choiceStart.length, -1));
    return this.isDarkMode() ? choice.dark : choice.light;
  }

  /** Resolves the values of one style. Text and icons get the ink of their colour. */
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

  /** The picture, in its form for dark themes where it has one. */
  getImage(name: ImageName): { uri: string } {
    return this.getImageIfLightModeIfDarkMode(name, `${name}Light` as ImageName);
  }

  getImageIfLightModeIfDarkMode(light: ImageName, dark: ImageName): { uri: string } {
    return (this.isDarkMode() && Images[dark]) || Images[light];
  }

  /** The ends of the fade of what lies behind a sliding panel. */
  getBackdropInterpolateColor(): [string, string] {
    return this.themeName === 'dark' || this.themeName === 'moonlight'
      ? ['rgba(50,50,50,0)', 'rgba(50,50,50,0.7)']
      : ['rgba(0,0,0,0)', 'rgba(0,0,0,0.8)'];
  }
}

const isReference = (value: unknown): value is string => typeof value === 'string' && value.startsWith('$');

const isThemeName = (name: string): name is ThemeName => Object.hasOwn(ColorsTheme, name);

export const StyleService = new StyleServiceClass();
