/**
 * The content of the Events tab: the history of the current account, its open objects, and requests from others.
 */
import { useEffect, useMemo, useReducer, useRef, useState } from 'react';
import { View } from 'react-native';
import { Toast } from '#/app/dialogs';
import { Navigator } from '#/app/navigation/navigator';
import { AppScreens } from '#/base/constants';
import { Localize } from '#/base/localize';
import type { TabContentProps } from '#/screens/components/late-tab';
import { TabHeader } from '#/screens/components/tab-header';
import type { Account } from '#/storage/models/account';
import { CoreRepository } from '#/storage/repositories';
import { BackgroundShapes, EmptyState, SearchBar, SegmentButtons } from '#/ui/kit';
import { EventsList } from './events-list';
import { EventFeed, EventSegments, type EventSources } from './feed';
import { EventsFilterChip } from './filter/events-filter-chip';
import { type EventFilters, type FilterChip, isFiltering, withoutFields } from './filter/filters';
import { followWallet } from './follow-wallet';
import { searchEvents } from './search';
import { applyFilters, buildDataSource } from './sections';
import { styles } from './styles';
import { useToday } from './use-today';

/**
 * The feed is created before the account is checked. Hooks must run in each render, and the same
 * feed stays in use when the account changes or is missing for a while.
 */
export function EventsTab({ isVisible, timestamp }: TabContentProps) {
  const feed = useFeed(isVisible);
  const account = CoreRepository.getDefaultAccount();
  return account?.isValid() ? <Events account={account} feed={feed} timestamp={timestamp} /> : <NoAccount />;
}

/**
 * The feed names what is lacking: 'requests' has its own text, while a missing first or further
 * page is about transactions.
 */
const tellFailure = (source: EventSources) =>
  Localize.t(source === 'requests' ? 'events.canNotFetchSignRequests' : 'events.canNotFetchTransactions');

/**
 * Connects the feed, which changes outside of React, with the component.
 */
function useFeed(isVisible: boolean): EventFeed {
  const [feed] = useState(() => new EventFeed());
  // The feed remains the same object when its content changes, so React wouldn't notice. The
  // counter's value is unused, but a new one causes a render.
  const [, redraw] = useReducer((count: number) => count + 1, 0);

  // This effect stands before the one that calls `appear`, because effects run in their order: the
  // listeners are then in place when the first load reports a change. On leaving, the listeners go
  // last.
  useEffect(() => {
    feed.on('change', redraw);
    feed.on('failure', (source) => Toast(tellFailure(source)));
    const leave = followWallet(feed);
    return () => {
      leave();
      feed.disappear();
      feed.removeAllListeners();
    };
  }, [feed]);

  // Also runs after the first render, so a tab that starts hidden tells the feed so.
  useEffect(() => {
    if (isVisible) feed.appear();
    else feed.disappear();
  }, [feed, isVisible]);

  return feed;
}

interface EventsProps extends Pick<TabContentProps, 'timestamp'> {
  account: Account;
  feed: EventFeed;
}

function Events({ account, feed, timestamp }: EventsProps) {
  const search = useRef<SearchBar>(null);
  /** A search text removes the filters, and filters remove the search text. */
  const [choice, setChoice] = useState<{ text: string; filters?: EventFilters }>({ text: '' });
  const { text, filters } = choice;
  // The memos below compare these lists by identity. A change becomes visible only if the feed
  // replaces a list instead of altering it.
  const { segment, objects, offers, requests } = feed;
  const transactions = feed.history.items;
  const { address } = account;
  const isLooking = useMemo(
    () => Boolean(text.trim()) && searchEvents(transactions, text).length === 0,
    [transactions, text],
  );
  /** While a search continues in further pages, people still see the former result. */
  const [found, setFound] = useState(choice);
  // Setting state during a render makes React repeat it at once, and the comparison with `choice`
  // ends the repetition. If someone types a word that no loaded transaction contains, `found`
  // keeps the former choice until a page brings a match or `hasMore` is `false`.
  if (found !== choice && !(isLooking && feed.hasMore)) setFound(choice);

  // Filters don't count among the requests, but a search text does. This decides whether the list
  // is presented as a result.
  const isNarrowed = Boolean(found.text.trim()) || (isFiltering(found.filters) && segment !== 'REQUESTS');
  const today = useToday();

  // biome-ignore lint/correctness/useExhaustiveDependencies: the time stamp stands for the language.
  const shown = useMemo(
    () => buildDataSource(applyFilters({ segment, transactions, objects, offers, requests }, found, address), today),
    [segment, transactions, objects, offers, requests, found, address, today, timestamp],
  );

  // The feed asks this function whether to go on loading. A filter wants more regardless of what
  // is loaded, while a search is content with its first match.
  useEffect(() => {
    feed.needsMore = (transactions) =>
      isFiltering(filters) || (Boolean(text.trim()) && searchEvents(transactions, text).length === 0);
    // A new text or filter doesn't reach the feed by itself, so it has to judge the loaded
    // transactions again now.
    feed.loadPageIfWanted();
  }, [feed, text, filters]);

  // The search bar isn't given `text`, so its visible content has to be cleared separately from
  // the state.
  const apply = (chosen: EventFilters) => {
    if (segment === 'REQUESTS') return;
    search.current?.clearText();
    setChoice({ text: '', filters: chosen });
  };
  // Starts from the latest choice instead of the one of this render, so two chips removed in quick
  // succession are both gone.
  const remove = (fields: FilterChip['fields']) =>
    setChoice((now) => ({ ...now, filters: now.filters && withoutFields(now.filters, fields) }));
  const openFilters = () =>
    Navigator.showModal(AppScreens.Modal.FilterEvents, { currentFilters: filters ?? {}, onApply: apply });

  const buttons = [
    { value: EventSegments.ALL, label: Localize.t('events.eventTypeAll') },
    { value: EventSegments.PLANNED, label: Localize.t('events.eventTypePlanned') },
    { value: EventSegments.REQUESTS, label: Localize.t('events.eventTypeRequests') },
  ];
  return (
    <View style={styles.container} testID="events-tab-view">
      <TabHeader
        action={{ icon: 'IconFilter', iconSize: 25, iconStyle: styles.filterIcon, onPress: openFilters }}
        title={Localize.t('global.events')}
      />
      <View style={styles.tools}>
        <SearchBar
          onChangeText={(typed) => setChoice((now) => ({ text: typed, filters: typed ? undefined : now.filters }))}
          placeholder={Localize.t('global.search')}
          ref={search}
        />
        <SegmentButtons activeButton={segment} buttons={buttons} onItemPress={({ value }) => feed.show(value)} />
        {isFiltering(filters) && segment !== 'REQUESTS' ? (
          <EventsFilterChip filters={filters} onRemove={remove} />
        ) : null}
      </View>
      <EventsList
        account={account}
        failure={feed.lack && tellFailure(feed.lack)}
        isCutShort={feed.lack === 'page'}
        isLoading={feed.isLoading}
        names={feed.names}
        onEndReached={() => feed.reachEnd()}
        onRefresh={() => feed.refresh()}
        onShowMore={feed.isPaused ? () => feed.goOn() : undefined}
        search={isNarrowed ? found : undefined}
        sections={shown}
        timestamp={timestamp}
      />
    </View>
  );
}

const NoAccount = () => (
  <BackgroundShapes testID="events-tab-empty-view">
    <TabHeader title={Localize.t('global.events')} />
    <EmptyState
      button={{
        icon: 'IconPlus',
        label: Localize.t('home.addAccount'),
        onPress: () => void Navigator.push(AppScreens.Account.Add),
      }}
      image="ImageNoEvents"
      style={styles.noAccount}
      text={Localize.t('events.emptyEventsNoAccount')}
    />
  </BackgroundShapes>
);
