/**
 * A stored contact, which people can change, share or remove.
 */
import { Component } from 'react';
import { Share } from 'react-native';
import { ActionSheet, Prompt, Toast } from '#/app/dialogs';
import { confirm } from '#/app/dialogs/questions';
import { Navigator } from '#/app/navigation/navigator';
import { AppScreens } from '#/base/constants';
import { Localize } from '#/base/localize';
import { LoggerService } from '#/base/logger';
import type { Options } from '#/platform/navigation';
import type { Contact } from '#/storage/models/contact';
import { ContactRepository } from '#/storage/repositories';
import type { ContactFields } from './contact-fields';
import { ContactForm } from './contact-form';

/**
 * Opens the shared contact form with the values of a stored contact, and adds a menu to share or
 * remove it. The form saves changes itself and calls back when it is done, while removal is
 * handled here. Both end in `leave`, but only after the storage has succeeded. On a failure the
 * screen stays open.
 */
interface EditContactProps {
  contact: Contact;
}

const logger = LoggerService.createLogger('EditContact');

/**
 * Shares what the form shows, saved or not. A tag follows the address after a colon, as in
 * "address:77".
 */
function shareContactAddress({ name, address, tag }: ContactFields): void {
  Share.share({ title: name, message: tag ? `${address}:${tag}` : address }).catch((failure) =>
    logger.warn('The contact was not shared', failure),
  );
}

export class EditContactView extends Component<EditContactProps> {
  static screenName = AppScreens.Settings.AddressBook.Edit;
  static options: Options = { bottomTabs: { visible: false } };

  // Stored separately, because the contact may be removed while this screen is open.
  private readonly id = this.props.contact.id;
  /**
   * Copied once, like the id. `nameOf` and `tagOf` are left out on purpose of the merge rules: a
   * name or tag without an owner stays when the address is replaced.
   */
  private readonly start: ContactFields = {
    name: this.props.contact.name,
    address: this.props.contact.address,
    tag: this.props.contact.destinationTag,
  };

  private leave = (): void => void Navigator.remove(this);

  private showActionMenu = (fields: ContactFields): void => {
    const options = [Localize.t('global.share'), Localize.t('global.remove')];
    // The order must match `options`, because the sheet answers with an index: 0 shares, 1
    // removes. For an index without an action, `?.` does nothing.
    const actions = [() => shareContactAddress(fields), this.deleteContact];
    ActionSheet({ options, destructiveButtonIndex: 1 }, (index) => void actions[index]?.());
  };

  /**
   * Asks first, since the record is gone afterwards. The form's unsaved changes play no part: the
   * record from the props is removed.
   */
  private deleteContact = async (): Promise<void> => {
    const isMeant = await confirm({
      title: Localize.t('global.warning'),
      message: Localize.t('settings.areYouSureRemoveContact'),
      proceed: Localize.t('global.doIt'),
      style: 'destructive',
    });
    if (!isMeant) return;
    try {
      await ContactRepository.remove(this.props.contact);
    } catch (failure) {
      logger.error('The contact was not removed', failure);
      Prompt(Localize.t('global.error'), Localize.t('global.unexpectedErrorOccurred'));
      return;
    }
    Toast(Localize.t('settings.contactSuccessDeleted'));
    this.leave();
  };

  override render() {
    return (
      <ContactForm
        id={this.id}
        onMenu={this.showActionMenu}
        onSaved={this.leave}
        start={this.start}
        testID="edit-contact-view"
        title={Localize.t('settings.editContact')}
      />
    );
  }
}
