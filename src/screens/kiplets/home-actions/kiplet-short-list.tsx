/**
 * A row with places for four Kiplets. Empty places keep their size.
 */
import { Text, View } from 'react-native';
import { AppStyles } from '#/app/theme';
import { Localize } from '#/base/localize';
import type { KipletListing } from '#/services/backend-replies';
import { Avatar, TextPlaceholder, TouchableDebounce } from '#/ui/kit';
import { styles } from './styles';

/**
 * The row keeps no state. What it shows follows from `apps` alone: missing, empty, or with
 * entries.
 */
interface KipletShortListProps {
  title: string;
  /** `undefined` while they load. */
  apps?: KipletListing[];
  onAppPress: (app: KipletListing) => void;
}

/**
 * Indexes into `apps`, and also the React keys. A fifth Kiplet is not shown, and a shorter list
 * leaves the last places empty.
 */
const places = [0, 1, 2, 3];
/**
 * `styles.none` uses the same number for its box, so change both together.
 */
const ICON_SIZE = 54;

export const KipletShortList = ({ title, apps, onAppPress }: KipletShortListProps) => (
  <View>
    <Text accessibilityRole="header" style={AppStyles.h5}>
      {title}
    </Text>
    <View style={styles.places}>
      {places.map((place) => {
        // Only a missing list means loading. An empty one goes on to `Empty`.
        if (!apps) return <Placeholder key={place} />;
        // `undefined` if the list is shorter than the row. Entries don't move up: with a visible,
        // a blank and another visible Kiplet, places 0 and 2 are filled, and 1 and 3 are empty.
        const app = apps[place];
        return app && isVisible(app) ? (
          <KipletItem app={app} key={place} onPress={onAppPress} />
        ) : (
          <Empty isNone={place === 0 && !apps.some(isVisible)} key={place} />
        );
      })}
    </View>
  </View>
);

/** `false` if people would see nothing but a grey square. */
const isVisible = ({ title, icon }: KipletListing): boolean => Boolean(title || icon);

/**
 * With a title, the text inside serves as the accessible name. Without one, a general label takes
 * its place.
 */
const KipletItem = ({ app, onPress }: { app: KipletListing; onPress: (app: KipletListing) => void }) => (
  <TouchableDebounce
    accessibilityLabel={app.title ? undefined : Localize.t('global.kiplet')}
    activeOpacity={0.8}
    onPress={() => onPress(app)}
    style={styles.place}
  >
    <Avatar name={app.title} size={ICON_SIZE} source={{ uri: app.icon }} />
    <Text numberOfLines={2} style={styles.title}>
      {app.title}
    </Text>
  </TouchableDebounce>
);

/**
 * Uses the same `place` and `title` styles as a real item, so the row doesn't jump when the
 * Kiplets arrive.
 */
const Placeholder = () => (
  <View style={styles.place}>
    <Avatar isLoading size={ICON_SIZE} />
    <View style={styles.title}>
      <TextPlaceholder isLoading length={8} style={AppStyles.subtext} />
    </View>
  </View>
);

/**
 * `isNone` is set for the first place only, and only if no Kiplet in the list is visible, so the
 * label appears at most once in a row.
 */
const Empty = ({ isNone }: { isNone: boolean }) => (
  <View style={styles.place}>
    {isNone ? (
      <View style={styles.none}>
        <Text style={styles.noneText}>{Localize.t('global.none')}</Text>
      </View>
    ) : null}
    <View style={styles.title} />
  </View>
);
