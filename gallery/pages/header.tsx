/*
 * Demonstrates Header with its left, centre and right parts filled in various ways, up to none at
 * all. The handlers are empty, so presses lead nowhere.
 */
import { View } from 'react-native';
import { AppStyles } from '#/app/theme';
import { Header } from '#/ui/kit';
import type { Examples } from '../show-examples';

/**
 * Shared by several headers. `as const` keeps the icon name a literal; it would otherwise widen to
 * string.
 */
const back = { icon: 'IconChevronLeft', onPress: () => {} } as const;

export const examples: Examples = {
  'With a title': () => <Header centerComponent={{ text: 'Settings' }} leftComponent={back} />,
  'With an action': () => (
    <Header
      centerComponent={{ text: 'Contacts' }}
      leftComponent={back}
      rightComponent={{ icon: 'IconPlus', onPress: () => {} }}
    />
  ),
  'Of a tab': () => (
    <Header
      containerStyle={AppStyles.headerContainer}
      leftComponent={{ text: 'Events', textStyle: AppStyles.h3 }}
      placement="left"
      rightComponent={{ icon: 'IconFilter', text: 'Filter', iconSize: 22, onPress: () => {} }}
    />
  ),
  'A long title': () => (
    <Header
      centerComponent={{ text: 'Einstellungen für Benachrichtigungen' }}
      leftComponent={back}
      rightComponent={{ icon: 'IconCheck', onPress: () => {} }}
    />
  ),
  // The bordered View makes the extent of a header without content visible.
  Empty: () => (
    <View style={AppStyles.borderGrey}>
      <Header />
    </View>
  ),
};
