/**
 * What `import ... from 'react-native'` gives in the browser: react-native-web, and our own version of whatever is
 * missing there or doesn't behave as on a phone. An export by name wins over a starred one.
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

// The following lead to the shell and its dialogs, which import the controls above from here: those must come first.

export { BackHandler } from '#/platform/back-key';
export { Keyboard } from '#/platform/keyboard';
export { Linking } from '#/platform/linking';
export { RefreshControl } from '#/platform/refresh-control';
export { Share } from '#/platform/share';
export { Alert } from './alert';
export { InteractionManager } from './interaction-manager';
