/**
 * The list of the user's contacts.
 */
import { createRef } from 'react';
import { SectionList, View } from 'react-native';
import { Navigator } from '#/app/navigation/navigator';
import { AppStyles } from '#/app/theme';
import { AppScreens } from '#/base/constants';
import { Localize } from '#/base/localize';
import { Navigation, type Options } from '#/platform/navigation';
import { AccountAvatar } from '#/screens/components/account-element/account-avatar';
import { Frame } from '#/screens/components/frame';
import { ResultCount } from '#/screens/components/result-count';
import { styles } from '#/screens/settings/styles';
import type { Contact } from '#/storage/models/contact';
import { ContactRepository } from '#/storage/repositories';
import { AddressText, Caption, EmptyState, ListRow, SearchBar } from '#/ui/kit';
import { Closable } from '#/ui/kit/closable';
import { findContacts } from './find-contacts';

/**
 * Lists the stored contacts in sections, narrowed by a search text, and leads to the screens that
 * add or edit one. The contacts are read from the repository on each render and only the filter is
 * kept in state, so another render is enough to show a change. The filter goes through
 * `findContacts`, whose sections feed both the result count and the list. Without contacts, an
 * invitation to add one takes the place of the search bar and the list.
 */
const { AddressBook } = AppScreens.Settings;
const addContact = () => Navigator.push(AddressBook.Add);

export class AddressBookView extends Closable<object, { filter: string }> {
  static screenName = AddressBook.List;
  static options: Options = { bottomTabs: { visible: false } };

  override state = { filter: '' };
  private readonly search = createRef<SearchBar>();

  override componentDidMount(): void {
    // Without this binding, navigation would not call `componentDidAppear` below.
    this.untilClosed(Navigation.events().bindComponent(this));
  }

  /** Shows all contacts again when people return, including those that have changed. */
  componentDidAppear(): void {
    this.setState({ filter: '' });
    // The search bar gets no `value`, so resetting the filter alone would leave the old text in
    // it. There is no bar while the address book is empty, hence the `?.`.
    this.search.current?.clearText();
  }

  override render() {
    const contacts = [...ContactRepository.getContacts()];
    const title = Localize.t('global.addressBook');
    // This counts the stored contacts, not the found ones. A search without a match keeps the
    // search bar, and the list shows its own empty text.
    if (contacts.length === 0) {
      return (
        <Frame hasShapes testID="address-book-view" title={title}>
          <View style={styles.middle}>
            <EmptyState
              button={{ icon: 'IconPlus', label: Localize.t('settings.addContact'), onPress: addContact }}
              image="ImageNoContacts"
              text={Localize.t('settings.getStartedCreateContact')}
            />
          </View>
        </Frame>
      );
    }
    const found = findContacts(contacts, this.state.filter);
    return (
      <Frame action={{ icon: 'IconPlus', onPress: addContact }} testID="address-book-view" title={title}>
        <View style={styles.search}>
          <SearchBar
            onChangeText={(filter) => this.setState({ filter })}
            placeholder={Localize.t('settings.enterNameOrAddress')}
            ref={this.search}
          />
        </View>
        <ResultCount search={this.state.filter} sections={found} />
        <SectionList
          contentContainerStyle={[AppStyles.listContent, styles.list]}
          keyExtractor={({ id }) => id}
          ListEmptyComponent={<EmptyState text={Localize.t('global.noResultFound')} />}
          renderItem={({ item }) => <ContactRow contact={item} />}
          renderSectionHeader={({ section }) => <Caption isSection label={section.title} />}
          sections={found}
          stickySectionHeadersEnabled={false}
        />
      </Frame>
    );
  }
}

/**
 * Hands the whole record to the edit screen, which takes the id and the first values of its form
 * from it.
 */
function ContactRow({ contact }: { contact: Contact }) {
  const { id, name, address } = contact;
  return (
    <ListRow
      onPress={() => Navigator.push(AddressBook.Edit, { contact })}
      picture={<AccountAvatar address={address} size={40} />}
      style={styles.contact}
      subtitle={<AddressText>{address}</AddressText>}
      testID={`contact-${id}`}
      title={name}
    />
  );
}
