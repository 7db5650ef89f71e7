/**
 * The form for a new or a stored contact.
 */
import { Text } from 'react-native';
import { Prompt, Toast } from '#/app/dialogs';
import { Navigator } from '#/app/navigation/navigator';
import { AppFonts, AppStyles, StyleService } from '#/app/theme';
import { Localize } from '#/base/localize';
import { LoggerService } from '#/base/logger';
import { randomUUID } from '#/base/random';
import { Page, type PageProps } from '#/screens/components/page';
import { askForTag } from '#/services/links/ask-for-tag';
import { StringType } from '#/services/links/string-type';
import { readTypedTag } from '#/services/links/typed-tag';
import { ResolverService } from '#/services/resolver-service';
import { ContactRepository } from '#/storage/repositories';
import { FormField, HorizontalLine, InfoMessage, SubmitButton, TextInput } from '#/ui/kit';
import { Closable } from '#/ui/kit/closable';
import {
  addName,
  type ContactFields,
  readAddress,
  readScanned,
  refusalOf,
  replaceAddress,
  type Scanned,
} from './contact-fields';

/**
 * Edits the fields of one contact and stores them, for the screens that add and change contacts.
 * Typed and scanned addresses both pass through `takeAddress`, which merges them into the state
 * and may ask about the tag first. A name that is looked up comes later and is merged by
 * `addFoundName`. Because answers can arrive after people have typed on, these merges work on the
 * state of that moment. Saving checks the fields with `refusalOf`, writes the record, and then
 * leaves the next step to `onSaved`.
 */
interface ContactFormProps extends Pick<PageProps, 'title' | 'testID'> {
  /**
   * Copied into the state once, when the form is created. Later changes of this prop don't reach
   * the fields.
   */
  start: ContactFields;
  /** The id of a stored contact. Only a new one gets the known name of its address. */
  id?: string;
  /** Called when the contact is stored. People may have left the form by then. */
  onSaved: () => void;
  /** Called when people press the menu button in the header. */
  onMenu?: (fields: ContactFields) => void;
}

interface State extends ContactFields {
  /** `true` while a scanned text is looked up. */
  isLoading: boolean;
  /**
   * Reset only if storing fails. After a success, `onSaved` is expected to leave the form.
   */
  isSaving: boolean;
}

const logger = LoggerService.createLogger('Contact');

export class ContactForm extends Closable<ContactFormProps, State> {
  override state: State = { ...this.props.start, isLoading: false, isSaving: false };
  /**
   * Stops the look-up of the last scanned text. People needn't wait for it: they can type an address or scan another
   * one.
   */
  private lookUp = new AbortController();

  override componentDidMount(): void {
    // The function reads `lookUp` when it runs, so it stops the latest look-up, not the one from
    // the start.
    this.untilClosed(() => this.lookUp.abort());
    // The screen that has opened the form may not know the name yet.
    if (!this.state.name) void this.addFoundName(this.state);
  }

  /**
   * Ends the former look-up before a new one takes its place. The caller keeps the returned signal
   * and checks it after waiting. `isLoading` is set here, too, because a look-up that was stopped
   * doesn't reset it.
   */
  private begin(isLoading: boolean): AbortSignal {
    this.lookUp.abort();
    this.lookUp = new AbortController();
    this.setState({ isLoading });
    return this.lookUp.signal;
  }

  /**
   * Asks people if the tag isn't clear. Resolves to the fields that were filled in, or to `undefined` if people don't
   * answer.
   */
  private takeAddress = async (read: Partial<ContactFields>): Promise<Partial<ContactFields> | undefined> => {
    const { address: to = '', doubtfulTag } = read;
    let { tag } = read;
    // Without a doubtful tag nothing is awaited, so the state is still set in the same turn as the
    // key press.
    if (doubtfulTag !== undefined) {
      const answer = await askForTag({ to, doubtfulTag });
      if (!answer) return undefined;
      tag = String(answer.tag ?? '');
    }
    // `tag` may be `undefined` here, as for a plain address. `replaceAddress` then keeps the held
    // tag, or clears it if it came with the former address.
    const taken = { ...read, tag };
    this.setState((state) => replaceAddress(state, taken));
    return taken;
  };

  /**
   * Typed text gets no name look-up, but it may fill in more than the address: an address followed
   * by "?dt=77" also sets the tag to 77.
   */
  private onAddressChange = (text: string): void => {
    this.begin(false);
    void this.takeAddress(readAddress(text));
  };

  private onScannerRead = async (scanned: Scanned): Promise<void> => {
    const lookUp = this.begin(true);
    const fields = await readScanned(scanned);
    // People have typed, scanned again or left. The loading state belongs to whatever came after,
    // so it isn't touched.
    if (lookUp.aborted) return;
    // The name may take long, and people can go on without it.
    this.setState({ isLoading: false });
    // If people don't answer the question about the tag, `takeAddress` gives `undefined`. The
    // fields then stay as they were, and no name is looked up.
    if (fields) await this.addFoundName(await this.takeAddress(fields));
    else Toast(Localize.t('send.unableGetRecipientAccountInfoPleaseTryAgain'));
  };

  private async addFoundName({ address, tag }: Partial<ContactFields> = {}): Promise<void> {
    if (!address || this.props.id) return;
    // The tag is a text, so "0" is passed on as 0, and "" as no tag.
    const { name } = await ResolverService.getAccountName(address, tag ? Number(tag) : undefined);
    // The address may have changed during the wait. `addName` compares it with the one that was
    // asked for, and drops the name if they differ or if a name is there by now.
    this.setState((state) => addName(state, address, name));
  }

  private onSavePress = async (): Promise<void> => {
    const { id } = this.props;
    // The id keeps a stored contact from being refused as a duplicate of itself.
    const refusal = refusalOf(this.state, id);
    if (refusal) return Prompt(refusal);
    const { name, address, tag } = this.state;
    // `refusalOf` has ensured that the address is a valid classic one. The X-address it was read
    // from is not stored.
    const record = { id: id ?? randomUUID(), name: name.trim(), address, destinationTag: tag };
    this.setState({ isSaving: true });
    try {
      await (id ? ContactRepository.update(record) : ContactRepository.add(record));
    } catch (failure) {
      logger.error('The contact was not saved', failure);
      this.setState({ isSaving: false });
      Prompt(Localize.t('global.error'), Localize.t('global.unexpectedErrorOccurred'));
      return;
    }
    Toast(Localize.t(id ? 'settings.contactSuccessUpdated' : 'settings.contactSuccessSaved'));
    Navigator.reRender();
    this.props.onSaved();
  };

  override render() {
    const { title, testID, onMenu } = this.props;
    const { name, address, tag, xAddress, isLoading, isSaving } = this.state;
    const save = (
      <SubmitButton
        icon="IconCheck"
        isLoading={isSaving}
        label={Localize.t('global.save')}
        onPress={this.onSavePress}
        testID="save-button"
      />
    );
    // The menu gets the fields as they are now, including changes that aren't saved. Without
    // `onMenu` the header has no such button.
    const action = onMenu && { icon: 'IconMoreHorizontal' as const, onPress: () => onMenu(this.state) };
    return (
      <Page action={action} footer={save} testID={testID} title={title}>
        <FormField caption={`${Localize.t('global.name')}: `}>
          <TextInput
            autoCapitalize="sentences"
            isLoading={isLoading && !this.props.id}
            maxLength={30}
            onChangeText={(name) => this.setState({ name, nameOf: undefined })}
            placeholder={Localize.t('settings.contactName')}
            testID="name-input"
            value={name}
          />
        </FormField>
        <HorizontalLine height={1} style={styles.rule} />
        <FormField caption={`${Localize.t('global.address')}: `}>
          <TextInput
            inputStyle={styles.code}
            isLoading={isLoading}
            onChangeText={this.onAddressChange}
            onScannerRead={this.onScannerRead}
            placeholder={Localize.t('global.address')}
            scannerType={StringType.XrplDestination}
            showScanner
            testID="address-input"
            value={address}
          />
        </FormField>
        <TextInput
          accessibilityLabel={Localize.t('global.destinationTag')}
          isLoading={isLoading}
          keyboardType="number-pad"
          onChangeText={(text) => this.setState({ tag: readTypedTag(text), tagOf: undefined })}
          placeholder={Localize.t('global.destinationTag')}
          testID="tag-input"
          value={tag}
        />
        {xAddress ? (
          <InfoMessage containerStyle={styles.source} type="info">
            <Text style={[AppStyles.subtext, AppStyles.textCenterAligned, AppStyles.colorBlue]}>
              {`${Localize.t('global.decodedFrom')}:\n`}
              <Text style={styles.xAddress}>{xAddress}</Text>
            </Text>
          </InfoMessage>
        ) : null}
      </Page>
    );
  }
}

const styles = StyleService.create({
  rule: { marginBottom: 20 },
  code: { fontFamily: AppFonts.base.familyMono },
  source: { marginTop: 15 },
  xAddress: { fontFamily: AppFonts.base.familyMonoBold },
});
