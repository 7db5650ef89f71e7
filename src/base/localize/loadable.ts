/**
 * The texts of the wallet that a scanned translation may replace, by group: those of the home screen, the lists and the
 * settings. All others stay as they are, also new ones, because people read them before they sign, or are warned by
 * them.
 */
import { readable } from '#/base/foreign-text';
import { english, find, own, type TranslationCatalog } from './catalogue';

const names = {
  global: `
    language home events kiplets income outcome direction general addressBook advanced name version today
    yesterday openForDetails dark moonlight royal theme`,
  onboarding: `
    v2homepage_noacc1`,
  home: `
    addAsset whatAreOtherAssets youDonNotHaveOtherAssets youDonNotHaveNFTokens otherAssetsDesc moveToTop
    hideZeroBalances`,
  events: `
    eventTypeAll eventTypeRequests transactionType smallerThan biggerThan plannedOn
    fetchingTransactionsFromNetwork`,
  kiplet: `
    popular recent ADashZ categories aboutKiplet projectHomePage website`,
  settings: `
    generalSettings selectLanguage addContact editContact getStartedCreateContact enterNameOrAddress enterName
    themeAutoSwitch notChangingYetBecauseLightMode contactSuccessSaved contactSuccessUpdated contactSuccessDeleted
    contactName sessionLog noLogs releaseInformation termsAndConditions credits hapticFeedback
    hideServiceFeeTransactions developerSettings useSystemSeparators showReserveValue logsCopiedToClipboard
    viewChangeLog pushNotifications reRegisterForPushNotifications successfullyReRegisteredForPushNotifications
    networkSettings networkHaveOnlyOneNodeAsDefault everythingIsUpdateToDate networkAreUpdateToDate experimental
    experimentalSimplicityUi cache clearResolverCache cacheClearedSuccessfully restartRequired`,
};

export const loadableKeys: string[] = Object.entries(names).flatMap(([group, list]) =>
  list
    .trim()
    .split(/\s+/)
    .map((name) => `${group}.${name}`),
);

/**
 * Anybody can write such a translation. It must not be much longer than the wallet's own text, or send people to an
 * address.
 */
const isTranslation = (text: string, key: string) =>
  text.length <= 2 * (find(english, key)?.length ?? 0) + 20 && !/[\p{L}\d]\.\p{L}|:\/\/|@/u.test(text);

/** Returns the catalogue with the texts of `loaded` that may replace its own. */
export function withLoaded(catalogue: TranslationCatalog, loaded: TranslationCatalog): TranslationCatalog {
  const result = { ...catalogue };
  for (const key of loadableKeys) {
    const [group = '', name = ''] = key.split('.');
    const text = readable(find(loaded, key) ?? '');
    if (text && isTranslation(text, key)) result[group] = { ...own(result, group), [name]: text };
  }
  return result;
}
