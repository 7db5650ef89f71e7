/**
 * A list of events, with a heading for each day. It loads older events when people scroll down.
 */
import { type ReactNode, useCallback, useMemo } from 'react';
import { SectionList, Text, View } from 'react-native';
import { AppStyles, StyleService } from '#/app/theme';
import { Localize } from '#/base/localize';
import { ResultCount } from '#/screens/components/result-count';
import { useSearchAnnouncement } from '#/screens/components/use-announcement';
import { usePullToRefresh } from '#/screens/components/use-pull-to-refresh';
import { Payload } from '#/services/payload/payload';
import type { AccountName } from '#/services/resolver-service';
import type { Account } from '#/storage/models/account';
import { Button, Caption, EmptyState, LoadingIndicator } from '#/ui/kit';
import { layoutOf } from './row-heights';
import { EventRow } from './rows/event-row';
import { RequestItem } from './rows/request-item';
import type { Choice, EventItem, EventSection } from './sections';
import { styles } from './styles';

interface EventsListProps {
  sections: EventSection[];
  /** The search text or the filters. `undefined` if all events are shown. */
  search?: Choice;
  account: Account;
  names: Map<string, AccountName>;
  /** Changes when the address book changes. */
  timestamp?: number;
  /** `true` while further events load. */
  isLoading: boolean;
  /** Tells people why events may be missing. */
  failure?: string;
  /** `true` if older events couldn't be loaded. People can try again. */
  isCutShort: boolean;
  /** Loads older events. Only set when these don't load by themselves. */
  onShowMore?: () => void;
  onRefresh: () => Promise<void>;
  onEndReached: () => void;
}

/** The position in the list isn't a good id: after one new event, all others of its day would be drawn again. */
function idOf(item: EventItem): string {
  if (item instanceof Payload) return item.getPayloadUUID();
  return ('hash' in item ? item.hash : item.Index) ?? '';
}

export function EventsList({
  sections,
  search,
  account,
  names,
  timestamp,
  isLoading,
  failure,
  isCutShort,
  onShowMore,
  ...props
}: EventsListProps) {
  const refreshControl = usePullToRefresh(props.onRefresh);
  const layout = useMemo(() => layoutOf(sections, account.address), [sections, account]);

  const renderItem = useCallback(
    ({ item }: { item: EventItem }) =>
      item instanceof Payload ? (
        <RequestItem item={item} key={timestamp} />
      ) : (
        <EventRow account={account} item={item} key={timestamp} names={names} />
      ),
    [account, timestamp, names],
  );

  const more = onShowMore && (
    <View style={styles.more}>
      <Button label={Localize.t('events.showMore')} light nonBlock onPress={onShowMore} />
    </View>
  );
  const rest = isCutShort && failure ? <Failure onRetry={props.onEndReached} text={failure} /> : (more ?? null);
  const empty = failure ? <Failure onRetry={props.onRefresh} text={failure} /> : <Empty more={more} search={search} />;
  return (
    <>
      <ResultCount ifNone="" search={search} sections={sections} />
      <SectionList<EventItem, EventSection>
        contentContainerStyle={[AppStyles.listContent, styles.content]}
        {...layout}
        indicatorStyle={StyleService.isDarkMode() ? 'white' : 'default'}
        // A search or a filter begins with a new list at its top. The old one would first draw a hundred rows that nobody
        // sees.
        key={search ? 'found' : 'all'}
        keyExtractor={idOf}
        ListEmptyComponent={isLoading ? <Fetching /> : empty}
        ListFooterComponent={sections.length === 0 ? null : isLoading ? <LoadingIndicator style={styles.more} /> : rest}
        maxToRenderPerBatch={10}
        onEndReached={props.onEndReached}
        onEndReachedThreshold={0.2}
        refreshControl={refreshControl}
        renderItem={renderItem}
        renderSectionHeader={renderHeader}
        sections={sections}
        stickySectionHeadersEnabled={false}
        style={AppStyles.flex1}
        testID="events-list"
        windowSize={10}
      />
    </>
  );
}

const renderHeader = ({ section }: { section: EventSection }) => (
  <Caption isSection label={section.title} style={styles.heading} />
);

const Fetching = () => (
  <View style={styles.empty}>
    <LoadingIndicator />
    <Text style={[AppStyles.p, AppStyles.textCenterAligned]}>
      {Localize.t('events.fetchingTransactionsFromNetwork')}
    </Text>
  </View>
);

const Failure = ({ text, onRetry }: { text: string; onRetry: () => void }) => (
  <EmptyState button={{ label: Localize.t('global.tryAgain'), light: true, onPress: () => onRetry() }} text={text} />
);

function Empty({ search, more }: Pick<EventsListProps, 'search'> & { more: ReactNode }) {
  const text = Localize.t(more ? 'events.thereMayBeOlderEvents' : 'global.noInformationToShow');
  useSearchAnnouncement(text, search);
  return (
    <View style={styles.empty}>
      <Text style={AppStyles.pbold}>{text}</Text>
      {more}
    </View>
  );
}
