/**
 * The module that `import ... from 'react-native'` loads in the browser: react-native-web, with our own version of
 * everything that is missing there or works differently on a phone. An export by name wins over `export *`.
 */
export * from 'react-native-web';
export { FlatList, SectionList } from '#/platform/lists';
export { AccessibilityInfo } from './accessibility-info';
export { Animated } from './animated';
export { Image, ImageBackground } from './image';
export { Platform } from './platform';
export { StyleSheet } from './style-sheet';
export { Switch } from './switch';
export { Text } from './text';
export { TextInput } from './text-input';
export { TouchableOpacity } from './touchable-opacity';

// The modules below import the shell and its dialogs, which import the controls above from this file. The controls must
// therefore come first.

export { BackHandler } from '#/platform/back-key';
export { Keyboard } from '#/platform/keyboard';
export { Linking } from '#/platform/linking';
export { RefreshControl } from '#/platform/refresh-control';
export { Share } from '#/platform/share';
export { Alert } from './alert';
