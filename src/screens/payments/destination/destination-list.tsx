/**
 * The search field for recipients, and the list of results. Without a search, the list shows the user's own accounts
 * and contacts.
 */
import { RefreshControl, SectionList, Text, View } from 'react-native';
import { AppFonts, AppSizes, AppStyles, StyleService } from '#/app/theme';
import { Localize, type TranslationKey } from '#/base/localize';
import { AccountAvatar } from '#/screens/components/account-element/account-avatar';
import { LoadingName } from '#/screens/components/account-element/loading-name';
import { useObserved } from '#/screens/components/observed';
import { useAnnouncement } from '#/screens/components/use-announcement';
import { StringType } from '#/services/links/string-type';
import { AddressText, Badge, Button, Caption, InfoMessage, ListRow, LoadingIndicator, TextInput } from '#/ui/kit';
import type { DestinationSearch, RecipientEntry } from './destination-search';

interface DestinationListProps {
  search: DestinationSearch;
  /** The address of the payer. The list doesn't offer it, but a search can find it. */
  payer?: string;
  /** `true` lets codes that aren't recipients open their usual screen. */
  scannerFallback?: boolean;
  /** `true` shows a loading indicator instead of the list during a search. */
  hidesWhileSearching?: boolean;
}

/** The longest name, in letters. A longer text is an address, and gets a smaller font so that all of it is visible. */
const longestName = 24;

interface RecipientSection {
  title: string;
  data: readonly RecipientEntry[];
  /** The message when there are no entries. */
  empty: TranslationKey;
  isResult?: boolean;
}

export function DestinationList({ search, payer, scannerFallback, hidesWhileSearching }: DestinationListProps) {
  const { searchText, isSearching, results } = useObserved(search);
  // A single result is chosen automatically. This text has to mention it, because it replaces the announcement of the
  // row.
  const [only, other] = results ?? [];
  const chosen = only && !other && search.isChosen(only) ? `, ${describeChoice(only)}` : '';
  useAnnouncement(results && !isSearching ? `${describe(results)}${chosen}` : undefined, results);
  return (
    <>
      <View style={styles.field}>
        <TextInput
          accessibilityLabel={Localize.t('send.enterANameOrAddress')}
          inputStyle={searchText.length > longestName ? styles.address : null}
          onChangeText={search.onSearch}
          onScannerRead={search.onScannerRead}
          placeholder={Localize.t('send.enterANameOrAddress')}
          scannerFallback={scannerFallback}
          scannerType={StringType.XrplDestination}
          showScanner
          spellCheck={false}
          testID="destination-input"
          value={searchText}
        />
      </View>
      {isSearching && hidesWhileSearching ? (
        <LoadingIndicator size="large" style={styles.spinner} />
      ) : (
        <SectionList
          contentContainerStyle={[AppStyles.listContent, styles.list]}
          keyboardShouldPersistTaps="handled"
          keyExtractor={({ address, tag }) => `${address}.${tag}`}
          refreshControl={<RefreshControl refreshing={isSearching} />}
          renderItem={({ item }) => (
            <DestinationRow entry={item} isChosen={search.isChosen(item)} onPress={() => search.choose(item)} />
          )}
          renderSectionFooter={({ section }) =>
            section.data.length === 0 ? <InfoMessage label={Localize.t(section.empty)} type="warning" /> : null
          }
          renderSectionHeader={({ section }) => <SectionHeader onClear={search.resetResult} section={section} />}
          sections={sectionsOf(search, payer)}
          stickySectionHeadersEnabled={false}
          style={AppStyles.stretchSelf}
        />
      )}
    </>
  );
}

const describe = ({ length }: readonly RecipientEntry[]): string =>
  length > 0 ? `${Localize.t('send.searchResults')} (${length})` : Localize.t('send.noSearchResult');

const describeChoice = ({ name, address }: RecipientEntry): string =>
  `${Localize.t('global.selected')}: ${name || address}`;

function sectionsOf({ results, accounts, contacts }: DestinationSearch, payer?: string): RecipientSection[] {
  if (results) {
    const title = results.length > 0 ? describe(results) : Localize.t('send.searchResults');
    return [{ title, data: results, empty: 'send.noSearchResult', isResult: true }];
  }
  const own = accounts.filter(({ address }) => address !== payer);
  const friends: RecipientSection = { title: Localize.t('global.contacts'), data: contacts, empty: 'send.noContact' };
  return own.length > 0
    ? [{ title: Localize.t('account.myAccounts'), data: own, empty: 'send.noSearchResult' }, friends]
    : [friends];
}

function SectionHeader({ section, onClear }: { section: RecipientSection; onClear: () => void }) {
  const clear = <Button label={Localize.t('global.clearSearch')} light onPress={onClear} roundedMini />;
  return <Caption action={section.isResult ? clear : undefined} isSection label={section.title} />;
}

interface DestinationRowProps {
  entry: RecipientEntry;
  isChosen: boolean;
  onPress: () => void;
}

function DestinationRow({ entry, isChosen, onPress }: DestinationRowProps) {
  const { name, address, tag, source, isNameDue } = entry;
  const ink = isChosen && AppStyles.colorBlue;
  useAnnouncement(isChosen ? describeChoice(entry) : undefined);
  return (
    <ListRow
      isChosen={isChosen}
      onPress={onPress}
      picture={<AccountAvatar address={address} size={35} />}
      style={isChosen && styles.chosen}
      subtitle={
        <View style={AppStyles.flex1}>
          <AddressText style={ink}>{address}</AddressText>
          {tag === undefined ? null : (
            <Text style={[styles.tag, ink]}>{`${Localize.t('global.destinationTag')}: ${tag}`}</Text>
          )}
        </View>
      }
      testID={`recipient-${address}`}
      title={isNameDue ? <LoadingName /> : name || Localize.t('global.noNameFound')}
      titleEnd={source ? <Badge size="medium" type={source} /> : null}
      titleStyle={ink}
    />
  );
}

const styles = StyleService.create({
  field: { alignSelf: 'stretch', paddingHorizontal: AppSizes.paddingSml, paddingTop: 10 },
  address: { fontFamily: AppFonts.base.familyMono, fontSize: AppFonts.subtext.size },
  spinner: { flex: 1 },
  list: { paddingHorizontal: AppSizes.paddingSml, paddingBottom: AppSizes.paddingSml },
  // The border takes its space from the padding, so that nothing moves when people choose a row.
  chosen: {
    paddingVertical: 8,
    paddingHorizontal: 8,
    backgroundColor: '$lightBlue',
    borderColor: '$blueInk',
    borderWidth: 2,
  },
  tag: { fontFamily: AppFonts.base.family, fontSize: AppFonts.subtext.size * 0.9, color: '$textSecondary' },
});
