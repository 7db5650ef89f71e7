/**
 * A form for a new contact. Other screens may fill in the address, tag and name.
 */
import { Component } from 'react';
import { Navigator } from '#/app/navigation/navigator';
import { AppScreens } from '#/base/constants';
import { Localize } from '#/base/localize';
import type { Options } from '#/platform/navigation';
import { contactOf } from '#/services/contact-of';
import { ContactForm } from './contact-form';

interface AddContactProps {
  address?: string;
  /** "" if there is no tag. */
  tag?: string;
  name?: string;
}

export class AddContactView extends Component<AddContactProps> {
  static screenName = AppScreens.Settings.AddressBook.Add;
  static options: Options = { bottomTabs: { visible: false } };

  private leave = (): void => void Navigator.remove(this);

  override render() {
    const { address = '', tag = '', name = '' } = this.props;
    // The same person may already be a contact without the tag.
    const start = { address, tag, name: contactOf(address)?.name ?? name, nameOf: address, tagOf: address };
    return (
      <ContactForm
        onSaved={this.leave}
        start={start}
        testID="add-contact-view"
        title={Localize.t('settings.addContact')}
      />
    );
  }
}
