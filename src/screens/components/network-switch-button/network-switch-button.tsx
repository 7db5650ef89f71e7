/**
 * Tells the network that the app is on and whether it is connected, and changes it: between the two main networks with
 * one press, elsewhere from a list.
 */
import { useEffect, useRef, useState } from 'react';
import { AccessibilityInfo, type DimensionValue, type StyleProp, Text, View, type ViewStyle } from 'react-native';
import { Navigator } from '#/app/navigation/navigator';
import { AppStyles } from '#/app/theme';
import { AppScreens } from '#/base/constants';
import { Localize } from '#/base/localize';
import { NetworkService } from '#/ledger/network/network-service';
import { shape } from '#/platform/shapes';
import { useNetwork } from '#/screens/components/use-network';
import type { Network } from '#/storage/models/network';
import { NetworkRepository } from '#/storage/repositories';
import { Icon, TouchableDebounce } from '#/ui/kit';
import { ConnectionDot } from './connection-dot';
import { buttonHeight, pillHeight, styles } from './styles';

interface NetworkSwitchButtonProps {
  /** The list of networks at all times. */
  developerMode?: boolean;
  hidden?: boolean;
  /** Shows whether the list is open, and so always leads there. */
  showChevronIcon?: boolean;
  /** The dot beats while the app connects. */
  loadingAnimation?: boolean;
  /** Of the button that leads to the list. */
  height?: DimensionValue;
  containerStyle?: StyleProp<ViewStyle>;
  /** Called after another network is shown. */
  onNetworkChange?: (network: Network) => void;
  onSwitcherClose?: () => void;
}

/** By their keys. */
const mainNetworks = [
  ['MAINNET', 'XRPL'],
  ['XAHAU', 'XAHAU'],
] as const;

export function NetworkSwitchButton({ hidden, loadingAnimation = true, ...props }: NetworkSwitchButtonProps) {
  const network = useNetwork();
  useChange(network, props.onNetworkChange);
  if (hidden || !network) return null;

  const dot = <ConnectionDot color={network.color} isAnimated={loadingAnimation} />;
  const isPill = !props.showChevronIcon && !props.developerMode && mainNetworks.some(([key]) => key === network.key);
  return isPill ? (
    <Pill current={network.key} dot={dot} style={props.containerStyle} />
  ) : (
    <ListButton {...props} dot={dot} network={network} />
  );
}

/** Tells of each network but the first. */
function useChange(network?: Network, onChange?: (network: Network) => void): void {
  const shown = useRef(network?.key);
  useEffect(() => {
    if (!network || network.key === shown.current) return;
    shown.current = network.key;
    onChange?.(network);
  });
}

function Pill({ current, dot, style }: { current: string; dot: React.ReactNode; style: StyleProp<ViewStyle> }) {
  return (
    <TouchableDebounce
      delayPressIn={0}
      onPress={() => switchTo(current === 'XAHAU' ? 'MAINNET' : 'XAHAU')}
      style={[styles.pill, style]}
      testID="network-switch-button"
    >
      {mainNetworks.map(([key, label]) => (
        <View
          {...(key === current && shape.empty)}
          aria-hidden={key !== current}
          key={key}
          style={[styles.segment, key === current && styles.segmentCurrent]}
        >
          {key === current ? (
            <View accessibilityLabel={Localize.t('global.switchNetwork')} role="img">
              {dot}
            </View>
          ) : null}
          <Text style={[styles.segmentLabel, key === current && styles.segmentLabelCurrent]}>{label}</Text>
        </View>
      ))}
    </TouchableDebounce>
  );
}

/** Where it fails, the app stays on its network. A button that goes on having the focus isn't read anew. */
function switchTo(key: string): void {
  const [network, ...others] = NetworkRepository.findBy('key', key);
  if (!network || others.length > 0) return;
  const tell = () => AccessibilityInfo.announceForAccessibility(network.name);
  NetworkService.switchNetwork(network).then(tell, () => {});
}

interface ListButtonProps extends NetworkSwitchButtonProps {
  network: Network;
  dot: React.ReactNode;
}

function ListButton({ network, dot, showChevronIcon, height = buttonHeight, ...props }: ListButtonProps) {
  const [isOpen, setIsOpen] = useState(false);

  const open = () => {
    setIsOpen(true);
    const onClose = () => {
      setIsOpen(false);
      props.onSwitcherClose?.();
    };
    Navigator.showOverlay(AppScreens.Overlay.SwitchNetwork, { onClose });
  };

  return (
    <TouchableDebounce
      {...shape.empty}
      aria-expanded={isOpen}
      delayPressIn={0}
      onPress={open}
      style={[styles.button, { height }, props.containerStyle]}
      testID="network-switch-button"
    >
      <View accessibilityLabel={Localize.t('global.switchNetwork')} role="img">
        {dot}
      </View>
      <Text numberOfLines={1} style={styles.name}>
        {network.key === 'XAHAU' ? 'XAHAU' : network.name}
      </Text>
      {showChevronIcon ? (
        <Icon
          name={isOpen ? 'IconChevronUp' : 'IconChevronDown'}
          size={25}
          style={[AppStyles.imgColorGrey, styles.chevron]}
        />
      ) : null}
    </TouchableDebounce>
  );
}

NetworkSwitchButton.ButtonHeight = buttonHeight;
NetworkSwitchButton.PillHeight = pillHeight;
