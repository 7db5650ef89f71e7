/**
 * Shows the current network and its connection, and lets people switch. Between the two main networks, one press is
 * enough. In all other cases, a press opens a list.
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
  /** Opens the list on the main networks, too. */
  developerMode?: boolean;
  hidden?: boolean;
  /** Shows an arrow for the list. A press then always opens the list. */
  showChevronIcon?: boolean;
  /** The dot pulses while the app connects. */
  loadingAnimation?: boolean;
  /** The height of the button that opens the list. */
  height?: DimensionValue;
  containerStyle?: StyleProp<ViewStyle>;
  /** Called after the network has changed. */
  onNetworkChange?: (network: Network) => void;
  onSwitcherClose?: () => void;
}

/** The key and the label of each main network. */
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

/** Calls `onChange` with each new network, but not with the first one. */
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

/**
 * If the switch fails, the app stays on its network. The new name is announced, because screen readers don't read a
 * button again that keeps the focus.
 */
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
