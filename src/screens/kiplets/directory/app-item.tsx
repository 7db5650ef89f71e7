/**
 * One Kiplet in the directory. A tap on the row opens it. The button opens it too, or shows more information.
 */
import { useEffect, useState } from 'react';
import { Animated, Text } from 'react-native';
import { Navigator } from '#/app/navigation/navigator';
import { AppColors } from '#/app/theme';
import { AppScreens } from '#/base/constants';
import { Localize } from '#/base/localize';
import { shareKiplet } from '#/screens/kiplets/share-kiplet';
import type { KipletListing } from '#/services/backend-replies';
import { openKiplet } from '#/services/kiplets/open-kiplet';
import type { KipletOrigin } from '#/services/payload/origins';
import { Avatar, Button, ListRow, TextPlaceholder } from '#/ui/kit';
import { memoThemed } from '#/ui/kit/memo-themed';
import { styles } from './styles';

/**
 * Compare with the values, not the keys: `AppsList` passes `'ABOUT'`, not `'OPEN_ABOUT'`. `as
 * const` keeps the exact strings, from which the type of the same name is made.
 */
export const AppActions = { LUNCH_APP: 'LUNCH', OPEN_ABOUT: 'ABOUT' } as const;
export type AppActions = (typeof AppActions)[keyof typeof AppActions];

interface AppItemProps {
  item: KipletListing;
  action: AppActions;
  /**
   * Isn't shown in the row. It is handed to `openKiplet` with each way of opening, including the
   * button in the information overlay.
   */
  origin: KipletOrigin;
}

const FADE_MS = 300;

/** The opacity of a row, which grows from the moment that the row is created. */
function useFadeIn(): Animated.Value {
  // Created once for each mounted row. A list that unmounts a row and mounts it again starts from
  // 0, so the row fades in anew.
  const [opacity] = useState(() => new Animated.Value(0));
  // The value doesn't change between renders, so the animation runs once after mounting and not
  // again when the props change.
  useEffect(() => {
    const animation = Animated.timing(opacity, { toValue: 1, duration: FADE_MS, useNativeDriver: true });
    animation.start();
    // Ends an animation that is still running when the row disappears, for example during fast
    // scrolling.
    return () => animation.stop();
  }, [opacity]);
  return opacity;
}

/**
 * `action` decides about the button alone. A tap on the row opens the Kiplet in both cases, so
 * with `'ABOUT'` the row and its button do different things.
 */
function PlainAppItem({ item, action, origin }: AppItemProps) {
  const { identifier, title, icon, description, development } = item;
  // Passes on just these fields of the listing, while sharing gets the whole item.
  const open = () => void openKiplet({ identifier, title, icon, origin });
  // The overlay gets the same `open` as the row, so a Kiplet opened from there has the same
  // origin.
  const showInfo = () =>
    void Navigator.showOverlay(AppScreens.Overlay.KipletInfo, {
      identifier,
      title,
      icon,
      displayButtonTypes: ['OPEN', 'SHARE'],
      onOpenPress: open,
      onSharePress: () => shareKiplet(item),
    });
  const opacity = useFadeIn();
  // Whatever isn't `'ABOUT'` counts as opening, for both the label and the press.
  const isAbout = action === AppActions.OPEN_ABOUT;
  const label = Localize.t(isAbout ? 'kiplet.aboutKiplet' : 'kiplet.openKiplet');
  return (
    <Animated.View style={{ opacity }}>
      <ListRow
        isPassedOver
        onPress={open}
        picture={
          <Avatar
            badge={development ? 'IconSmartPhone' : undefined}
            badgeColor={AppColors.orange}
            name={title}
            size={40}
            source={{ uri: icon }}
          />
        }
        style={styles.app}
        subtitle={
          <Text numberOfLines={2} style={styles.description}>
            {description ?? 'This is a short description'}
          </Text>
        }
        testID={`kiplet-${identifier}`}
        title={title}
      >
        <Button
          accessibilityLabel={title && `${label}: ${title}`}
          label={label}
          light
          onPress={isAbout ? showInfo : open}
          roundedSmall
          style={styles.action}
        />
      </ListRow>
    </Animated.View>
  );
}

export const AppItem = memoThemed(PlainAppItem);

/**
 * Uses the same row style and picture size as a real row, so the list moves little when the
 * Kiplets arrive.
 */
export const AppItemPlaceholder = () => (
  <ListRow
    picture={<Avatar isLoading size={40} />}
    style={styles.app}
    subtitle={<TextPlaceholder isLoading length={20} style={styles.placeholder} />}
    title={<TextPlaceholder isLoading length={10} style={styles.placeholder} />}
  />
);
