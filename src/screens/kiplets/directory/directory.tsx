/**
 * The directory of Kiplets: suggestions and popular ones, recent ones, all by letter or by category, and a search.
 */
import { useEffect, useRef, useState } from 'react';
import { View } from 'react-native';
import { Localize } from '#/base/localize';
import type { TabContentProps } from '#/screens/components/late-tab';
import { ResultCount } from '#/screens/components/result-count';
import { TabHeader } from '#/screens/components/tab-header';
import { useAnswer } from '#/screens/components/use-answer';
import type { KipletStore } from '#/services/backend-replies';
import { BackendService } from '#/services/backend-service';
import { Button, EmptyState, SearchBar, SegmentButtons } from '#/ui/kit';
import { AppsList } from './apps-list';
import { CategoryChips } from './category-chips';
import { HeaderMessage, rememberPutAway, unlessPutAway } from './header-message';
import { chipsOf, Sections, search, sectionsOf } from './listings';
import { styles } from './styles';

/**
 * Goes to the backend as one string and comes back as one answer, so the segments switch between
 * loaded lists without another request.
 */
const LISTS = 'message,featured,popular,recent,all';

/**
 * Rejects if the request fails. A failing storage only costs the message, because `unlessPutAway`
 * catches that error itself.
 */
async function loadStore(lists: string): Promise<KipletStore> {
  const answer = await BackendService.getKipletStoreListings(lists);
  // Looked up before anything is shown. A message that came later would move the rows that people want to press.
  return { ...answer, message: await unlessPutAway(answer.message) };
}

/**
 * The choices live here, above both views, so segment and category are still set when people close
 * the search. A new `timestamp` mounts the tools and the list again but leaves these choices
 * alone.
 */
export function Directory({ isVisible, timestamp }: TabContentProps) {
  // The former lists are shown until there are new ones.
  const { answer: store, state, load } = useAnswer(isVisible ? LISTS : undefined, loadStore);
  // Compared by identity with the loaded message. For any other message object, the id in the
  // storage has already decided during loading.
  const [putAway, setPutAway] = useState<KipletStore['message']>();
  const [segment, setSegment] = useState<Sections>(Sections.Home);
  // Stays set while another segment is shown. If a refresh no longer brings this category, its
  // list is empty, and the button to remove the choice is still there.
  const [category, setCategory] = useState<string>();
  /** `undefined` while the search is closed. */
  const [text, setText] = useState<string>();
  const field = useRef<SearchBar>(null);
  // An empty string means an open search with nothing typed yet, so a test for truthiness would
  // close the search when the last letter is deleted.
  const isSearching = text !== undefined;
  const lists = store?.categories;
  // A failed refresh doesn't take away lists that are already there. Only a failure without lists
  // replaces the content.
  const failure = state === 'failed' && !lists ? <Failure onRetry={load} /> : null;

  // The field is mounted only with the search view, so it can't be focused in the press handler
  // that opens the search. The effect runs after that render, and not again for each typed letter.
  useEffect(() => {
    if (isSearching) field.current?.focus();
  }, [isSearching]);

  // Has to stay below all hooks, since React needs the same hooks in the same order in both views.
  if (isSearching) {
    const found = lists ? search(lists, text) : [];
    return (
      <View style={styles.container} testID="kiplets-tab-view">
        <TabHeader
          action={() => (
            <Button
              icon="IconX"
              iconPosition="right"
              label={Localize.t('global.cancel')}
              light
              onPress={() => setText(undefined)}
              roundedSmall
            />
          )}
          title={Localize.t('global.kiplets')}
        />
        <View style={[styles.tools, styles.search]}>
          <SearchBar
            clearButtonVisibility="never"
            onChangeText={setText}
            placeholder={Localize.t('global.search')}
            ref={field}
          />
        </View>
        <ResultCount search={lists && text} sections={found} />
        {failure ?? <AppsList isSearching key={timestamp} sections={found} />}
      </View>
    );
  }

  const buttons = [
    { value: Sections.Home, label: Localize.t('global.home') },
    { value: Sections.Recent, label: Localize.t('kiplet.recent') },
    { value: Sections.Alphabet, label: Localize.t('kiplet.ADashZ') },
    { value: Sections.Categories, label: Localize.t('kiplet.categories') },
  ];
  // Writing to the storage isn't awaited. The state hides the message at once, and the stored id
  // keeps it hidden after later loads.
  const putMessageAway = () => {
    rememberPutAway(store?.message);
    setPutAway(store?.message);
  };
  // Without a category, `sectionsOf` would compare with `undefined` and list just the Kiplets that
  // have none, so no list is shown until people choose.
  const isChoosing = segment === Sections.Categories && !category;
  return (
    <View style={styles.container} testID="kiplets-tab-view">
      <TabHeader
        action={{ icon: 'IconSearch', iconSize: 20, iconStyle: styles.searchIcon, onPress: () => setText('') }}
        title={Localize.t('global.kiplets')}
      />
      <View key={timestamp} style={styles.tools}>
        <SegmentButtons activeButton={segment} buttons={buttons} onItemPress={({ value }) => setSegment(value)} />
        {segment === Sections.Categories && lists ? (
          <CategoryChips category={category} chips={chipsOf(lists)} onChange={setCategory} />
        ) : null}
        {segment === Sections.Home && store?.message && store.message !== putAway ? (
          <HeaderMessage message={store.message} onClose={putMessageAway} />
        ) : null}
      </View>
      {failure}
      {failure || isChoosing ? null : (
        <AppsList
          isHome={segment === Sections.Home}
          key={`${segment} ${timestamp}`}
          onRefresh={load}
          sections={lists && sectionsOf(segment, lists, category)}
        />
      )}
    </View>
  );
}

const Failure = ({ onRetry }: { onRetry: () => void }) => (
  <EmptyState
    button={{ icon: 'IconRefresh', label: Localize.t('global.tryAgain'), onPress: onRetry }}
    text={Localize.t('errors.unableToLoadScreen')}
  />
);
