/**
 * Lists that draw their rows anew when the app's look changes. Otherwise they only do with new props, and rows even with
 * new ones of their own.
 */
import { Fragment, type ReactElement, type Ref, useMemo, useSyncExternalStore } from 'react';
import type { FlatListProps, SectionListProps } from 'react-native';
import { FlatList as WebFlatList, SectionList as WebSectionList } from 'react-native-web';
import { followLook, getLook } from './look';

/** Screens that are drawn, the visible one in the middle: each key in a search draws them anew. */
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
