/**
 * A list of Kiplets in sections.
 */
import { SectionList, Text, View } from 'react-native';
import { AppStyles, StyleService } from '#/app/theme';
import { Localize } from '#/base/localize';
import { usePullToRefresh } from '#/screens/components/use-pull-to-refresh';
import type { KipletListing } from '#/services/backend-replies';
import { KipletOrigin } from '#/services/payload/origins';
import { HorizontalLine } from '#/ui/kit';
import { AppItem, AppItemPlaceholder } from './app-item';
import type { KipletSection } from './listings';
import { styles } from './styles';

interface AppsListProps {
  /** `undefined` while they load. */
  sections?: KipletSection[];
  /** Shows the headings of "Home" while the sections load. Other lists keep a place for theirs. */
  isHome?: boolean;
  /**
   * Only hides the text about missing information when there are no sections. It doesn't filter
   * anything here.
   */
  isSearching?: boolean;
  onRefresh?: () => Promise<void>;
}

/**
 * Three cases: `undefined` shows placeholders, an empty array shows the list with its text for no
 * information, and anything else shows the sections. A caller that passes an empty array while it
 * is still loading would therefore tell people too early that there is nothing.
 */
export function AppsList({ sections, isHome, isSearching, onRefresh }: AppsListProps) {
  // Must stay above the early return. The sections change from `undefined` to an array during the
  // life of this component, and React needs the same hooks in each render.
  const refreshControl = usePullToRefresh(onRefresh);

  if (!sections) return <Placeholders isHome={isHome} />;

  // A line separates sections and doesn't follow the last one: three sections have two lines. The
  // last is found by identity, so `sections` must hold the same objects that the list renders. A
  // section with an empty title has no heading.
  return (
    <SectionList<KipletListing, KipletSection>
      contentContainerStyle={[AppStyles.listContent, styles.content]}
      indicatorStyle={StyleService.isDarkMode() ? 'white' : 'default'}
      keyExtractor={({ identifier }) => identifier}
      ListEmptyComponent={
        isSearching ? null : (
          <Text style={[AppStyles.pbold, AppStyles.textCenterAligned]}>{Localize.t('global.noInformationToShow')}</Text>
        )
      }
      refreshControl={refreshControl}
      renderItem={({ item }) => <AppItem action="ABOUT" item={item} origin={KipletOrigin.KIPLET_STORE} />}
      renderSectionFooter={({ section }) =>
        section === sections.at(-1) ? null : <HorizontalLine height={1} style={styles.sectionEnd} />
      }
      renderSectionHeader={({ section: { title } }) => (title ? <SectionTitle title={title} /> : null)}
      sections={sections}
      stickySectionHeadersEnabled
      style={AppStyles.flex1}
      testID="kiplets-list"
    />
  );
}

/**
 * Also used by the placeholders of "Home", so the headings look the same before and after loading.
 */
const SectionTitle = ({ title }: { title: string }) => (
  <Text accessibilityRole="header" style={styles.sectionTitle}>
    {title}
  </Text>
);

/**
 * Shows two groups of four rows. Outside "Home", a non-breaking space holds the height of the
 * heading, since an ordinary empty text could collapse. The titles are still the keys of the
 * groups then, so the two must differ in each language.
 */
const Placeholders = ({ isHome }: Pick<AppsListProps, 'isHome'>) => (
  <View style={styles.content}>
    {[Localize.t('kiplet.ourSuggestions'), Localize.t('kiplet.popular')].map((title) => (
      <View key={title}>
        {isHome ? <SectionTitle title={title} /> : <Text style={styles.sectionTitle}>{'\u00a0'}</Text>}
        {['first', 'second', 'third', 'fourth'].map((place) => (
          <AppItemPlaceholder key={place} />
        ))}
      </View>
    ))}
  </View>
);
