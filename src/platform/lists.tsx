/**
 * Lists that also draw their rows again when the theme or the language changes. React Native's lists only do so for new
 * props.
 */
import { Fragment, type ReactElement, type Ref, useMemo, useSyncExternalStore } from 'react';
import type { FlatListProps, SectionListProps } from 'react-native';
import { FlatList as WebFlatList, SectionList as WebSectionList } from 'react-native-web';
import { followLook, getLook } from './look';

/**
 * The list keeps this many screens of rows drawn, with the visible one in the middle. All of them are drawn again for
 * each key in a search.
 */
const windowSize = 7;

type Draw<Info> = (info: Info) => ReactElement | null;

function useFresh<Info>(draw?: Draw<Info> | null): Draw<Info> | undefined {
  const look = useSyncExternalStore(followLook, getLook);
  return useMemo(() => draw && ((info) => <Fragment key={look}>{draw(info)}</Fragment>), [draw, look]) ?? undefined;
}

export function FlatList<Item>(props: FlatListProps<Item> & { ref?: Ref<WebFlatList<Item>> }) {
  return <WebFlatList windowSize={windowSize} {...props} renderItem={useFresh(props.renderItem)} />;
}

export function SectionList<Item, Section>(
  props: SectionListProps<Item, Section> & { ref?: Ref<WebSectionList<Item, Section>> },
) {
  const renderSectionHeader = useFresh(props.renderSectionHeader);
  return (
    <WebSectionList
      windowSize={windowSize}
      {...props}
      renderItem={useFresh(props.renderItem)}
      renderSectionHeader={renderSectionHeader}
    />
  );
}
