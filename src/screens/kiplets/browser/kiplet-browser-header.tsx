/**
 * The header above a Kiplet's page, with the Kiplet's name and the close button. It has a panel that unfolds, with the
 * account and the network that the Kiplet knows.
 */
import { useEffect, useState } from 'react';
import { Animated, Text, View } from 'react-native';
import { AppSizes, AppStyles } from '#/app/theme';
import { Localize } from '#/base/localize';
import { shape } from '#/platform/shapes';
import { AccountSwitchElement } from '#/screens/components/account-switch-element/account-switch-element';
import { NetworkLabel } from '#/screens/components/network-label/network-label';
import { NetworkSwitchButton } from '#/screens/components/network-switch-button/network-switch-button';
import type { Account } from '#/storage/models/account';
import { Avatar, Button, TextPlaceholder } from '#/ui/kit';
import { styles } from './styles';

interface KipletBrowserHeaderProps {
  title?: string;
  icon?: string;
  noSwitching: boolean;
  account?: Account;
  onAccountChange: (account: Account) => void;
  onClosePress: () => void;
  onInfoPress: () => void;
}

/**
 * Used twice: as the height at which the animation ends and as the fixed height of the panel
 * inside. If the two differed, the open panel would be cut off or would leave a gap.
 */
const ExpandHeight = AppSizes.scale(100);
const EXPAND_MS = 300;

/**
 * The three callbacks stay together in `actions`. The panel folds itself through `toggle`, so the
 * owner of the header never learns whether it is open.
 */
export function KipletBrowserHeader({ title, icon, noSwitching, account, ...actions }: KipletBrowserHeaderProps) {
  const { height, isFolded, toggle } = usePanel();
  // The button for this is inside the panel, so the toggle folds it while the information opens.
  // If the panel is still moving, the toggle does nothing, but the information opens all the same.
  const showInfo = () => {
    toggle();
    actions.onInfoPress();
  };
  // The panel keeps its full height while the window around it grows. The window hides what
  // doesn't fit and aligns its content to the bottom, so the panel seems to slide out from under
  // the bar: with a full height of 100 and a window of 40, the lowest 40 are visible.
  return (
    <View style={styles.header}>
      <View style={styles.bar}>
        <Avatar isLoading={!title && !icon} name={title} size={30} source={{ uri: icon }} />
        <View style={AppStyles.flex1}>
          <Text
            accessibilityLabel={title ? undefined : Localize.t('global.kiplet')}
            accessibilityRole="header"
            numberOfLines={1}
            style={AppStyles.pbold}
          >
            {title || <TextPlaceholder isLoading length={24} />}
          </Text>
        </View>
        {noSwitching ? null : (
          <Button
            accessibilityLabel={Localize.t('global.details')}
            aria-expanded={!isFolded}
            light
            onPress={toggle}
            roundedSmall
            style={styles.more}
            testID="kiplet-panel-button"
          >
            <NetworkLabel onPress={toggle} size={13} type="circle" />
            <Dots />
          </Button>
        )}
        <Button
          accessibilityLabel={Localize.t('global.close')}
          contrast
          icon="IconX"
          iconSize={20}
          onPress={actions.onClosePress}
          roundedSmall
          style={styles.close}
          testID="close-button"
        />
      </View>
      {isFolded ? null : (
        <Animated.View style={[styles.window, { height }]}>
          <View style={[styles.panel, { height: ExpandHeight }]}>
            <AccountSwitchElement
              account={account}
              noPadding
              onAccountSwitch={actions.onAccountChange}
              onSwitcherClose={toggle}
            />
            <View style={styles.panelButtons}>
              <Button
                label={Localize.t('kiplet.aboutThisKiplet')}
                light
                numberOfLines={1}
                onPress={showInfo}
                roundedSmallBlock
                style={styles.about}
              />
              <NetworkSwitchButton
                containerStyle={styles.network}
                height={AppSizes.scale(33)}
                loadingAnimation={false}
                onSwitcherClose={toggle}
                showChevronIcon
              />
            </View>
          </View>
        </Animated.View>
      )}
    </View>
  );
}

/**
 * The words in the list only serve as React keys.
 */
const Dots = () => (
  <View style={styles.dots}>
    {['first', 'second', 'third'].map((dot) => (
      <View {...shape.full} key={dot} style={styles.dot} />
    ))}
  </View>
);

/** The next state of the panel, after a tap or at the end of the animation. */
const next = { folded: 'unfolding', unfolding: 'unfolded', unfolded: 'folding', folding: 'folded' } as const;

const isMoving = (state: keyof typeof next) => state === 'unfolding' || state === 'folding';

/**
 * The panel goes round four states: folded, unfolding, unfolded, folding. A tap leaves the two
 * resting states, and the end of the animation leaves the two moving ones. Both look up the
 * following state in `next`, so no step can be skipped.
 */
function usePanel() {
  // The function creates the value once. A new value at each render would lose the current height
  // and start the effect again.
  const [height] = useState(() => new Animated.Value(0));
  const [state, setState] = useState<keyof typeof next>('folded');

  // Entering a moving state starts the animation. The resting states return at once, because the
  // height is already where it belongs.
  useEffect(() => {
    if (!isMoving(state)) return;
    const toValue = state === 'unfolding' ? ExpandHeight : 0;
    // The native driver can't animate layout properties such as `height`, so this runs in
    // JavaScript.
    const movement = Animated.timing(height, { toValue, duration: EXPAND_MS, useNativeDriver: false });
    // `state` is the one with which this effect ran, so the end of `unfolding` leads to `unfolded`
    // and the end of `folding` to `folded`.
    movement.start(() => setState(next[state]));
  }, [height, state]);

  // The updater sees the latest state even if two calls come before the next render. From
  // `folded`, the first call gives `unfolding` and the second changes nothing, so a double tap
  // doesn't turn the movement round.
  const toggle = () => setState((now) => (isMoving(now) ? now : next[now]));
  // `isFolded` is still `false` during `folding`. The panel therefore stays mounted until its
  // height has reached 0, and people can see it slide away.
  return { height, isFolded: state === 'folded', toggle };
}
