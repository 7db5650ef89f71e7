/**
 * The header of the maker's own Kiplets, which look like screens of the wallet.
 */
import { Navigator } from '#/app/navigation/navigator';
import { AppScreens } from '#/base/constants';
import { Localize } from '#/base/localize';
import { NetworkLabel } from '#/screens/components/network-label/network-label';
import type { KipletDestination } from '#/screens/kiplets/session';
import { Header, type HeaderProps } from '#/ui/kit';

/**
 * `HeaderProps` also allows `undefined` or a function in this place. `Exclude` drops both, so that
 * `icon` and `iconSize` can be picked from the object form that is left.
 */
type Slot = Exclude<HeaderProps['leftComponent'], undefined | (() => unknown)>;

/**
 * A side is plain data and names its action instead of holding a function. `onPress` tells the two
 * forms apart, so `onPressOptions` exists exactly when the action is `navigateTo`.
 */
type Side = Pick<Slot, 'icon' | 'iconSize'> &
  ({ onPress: 'onClose' } | { onPress: 'navigateTo'; onPressOptions: KipletDestination });

export interface AlternativeHeaderContent {
  left?: Side;
  center?: { text: string; showNetworkLabel?: boolean };
  right?: Side;
}

interface AlternativeHeaderProps extends AlternativeHeaderContent {
  onNavigate: (destination: KipletDestination) => void;
}

export function AlternativeHeader({ left, center, right, onNavigate }: AlternativeHeaderProps) {
  // Turns the data of a side into what the header expects. A missing side stays `undefined`, so
  // the header gets no component there.
  const slotOf = (side?: Side): Slot | undefined =>
    side && {
      icon: side.icon,
      iconSize: side.iconSize,
      onPress: () => {
        // The type leaves just two actions, so whatever isn't `onClose` has a destination in
        // `onPressOptions`.
        if (side.onPress === 'onClose') void Navigator.dismissModal(AppScreens.Modal.KipletBrowser);
        else onNavigate(side.onPressOptions);
      },
    };
  return (
    <Header
      centerComponent={
        center && {
          text: center.text || Localize.t('global.kiplet'),
          extraComponent: center.showNetworkLabel ? <NetworkLabel type="both" /> : undefined,
        }
      }
      leftComponent={slotOf(left)}
      rightComponent={slotOf(right)}
    />
  );
}
