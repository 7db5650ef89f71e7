/*
 * Draws two gallery examples of settings rows: an interactive "General" screen and a static menu.
 * The screen keeps a theme name and one switch in local state, so a press redraws its rows without
 * touching the app's real theme or settings. The remaining rows show fixed values or have empty
 * handlers.
 */
import { useState } from 'react';
import { View } from 'react-native';
import { AppStyles } from '#/app/theme';
import { Caption, Header, HorizontalLine, RadioButton, SettingsRow } from '#/ui/kit';
import type { Examples } from '../show-examples';

/**
 * Each key serves as label, value and React key of its radio button. The initial state 'light' has
 * to be one of them, or no button would start checked.
 */
const themes = { light: 'Fresh and bright', dark: 'Deep dark' };

function General() {
  const [theme, setTheme] = useState('light');
  // Drives two rows at once. While it is true, "Hide spam/scam events" is checked and "Haptic
  // feedback" is not. Switching the first flips both, but the second has an empty handler and
  // can't change the state itself.
  const [isOn, setIsOn] = useState(true);
  return (
    <View>
      <Header
        centerComponent={{ text: 'General' }}
        containerStyle={{ marginHorizontal: -20 }}
        leftComponent={{ icon: 'IconChevronLeft', onPress: () => {} }}
      />
      <Caption label="Theme" />
      {Object.entries(themes).map(([name, description]) => (
        <RadioButton
          checked={name === theme}
          description={description}
          key={name}
          label={name}
          lessVerticalPadding
          onPress={setTheme}
          style={{ marginBottom: 10 }}
          value={name}
        />
      ))}
      <SettingsRow label="Language" onPress={() => {}} value="English" />
      <SettingsRow label="Benachrichtigungseinstellungen für Zahlungen" onPress={() => {}} value="Nur eingehende" />
      <SettingsRow checked={isOn} label="Hide spam/scam events" onChange={setIsOn} testID="spam" />
      <SettingsRow checked={!isOn} label="Haptic feedback" onChange={() => {}} />
      <SettingsRow isDisabled label="Biometric authentication" onChange={() => {}} />
      <SettingsRow label="Release" value="1.0.0" />
    </View>
  );
}

/**
 * `as const` keeps the icon names as literal types and the entries as pairs. The labels are also
 * React keys, so they must differ.
 */
const menu = [
  ['IconAccount', 'Accounts'],
  ['IconBook', 'Address book'],
  ['IconSlider', 'General'],
] as const;

export const examples: Examples = {
  'A settings screen': General,
  'A menu': () => (
    <View style={AppStyles.stretchSelf}>
      {menu.map(([icon, label]) => (
        <SettingsRow icon={icon} key={label} label={label} onPress={() => {}} />
      ))}
      <HorizontalLine height={1} />
      <SettingsRow icon="IconShield" label="Security" onPress={() => {}} />
    </View>
  ),
};
