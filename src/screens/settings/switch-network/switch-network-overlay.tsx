/**
 * Lets people choose the network that the app uses.
 */
import { Component, createRef } from 'react';
import { ScrollView, Text, View } from 'react-native';
import { AppFonts, AppSizes, AppStyles, StyleService } from '#/app/theme';
import { AppScreens } from '#/base/constants';
import { NetworkType } from '#/base/enums';
import { Localize } from '#/base/localize';
import { LoggerService } from '#/base/logger';
import { NetworkService } from '#/ledger/network/network-service';
import type { Options } from '#/platform/navigation';
import { NetworkDot } from '#/screens/components/network-dot/network-dot';
import { offeredNetworks } from '#/screens/settings/offered-networks';
import type { Network } from '#/storage/models/network';
import { CoreRepository } from '#/storage/repositories';
import { Caption, ChoiceRow, choicePanelSize, OverlayPanel } from '#/ui/kit';

/**
 * Both callbacks are optional. A tap on a network that isn't the selected one leads to
 * `onChangeNetwork`, and the panel itself gets `onClose`.
 */
interface SwitchNetworkOverlayProps {
  /** Called with the new network, before the app has connected to it. */
  onChangeNetwork?: (network: Network) => void;
  onClose?: () => void;
}

const logger = LoggerService.createLogger('SwitchNetwork');

/**
 * The list of networks is fixed when the component is created, but the selected network is read
 * again during each render and each tap. A tap goes through `changeNetwork`, which starts the
 * switch and then closes the panel through its ref.
 */
export class SwitchNetworkOverlay extends Component<SwitchNetworkOverlayProps> {
  static screenName = AppScreens.Overlay.SwitchNetwork;
  static options: Options = { statusBar: { visible: true, style: 'light' } };

  private readonly panel = createRef<OverlayPanel>();
  // Read only once, so that the rows don't move while the panel is open.
  private readonly networks = offeredNetworks();
  /**
   * The set keeps the order in which the types first appear, so the groups follow the order of the
   * offered networks. Types in the order A, B, A give the groups A and B.
   */
  private readonly types = [...new Set(this.networks.map(({ type }) => type))];

  /**
   * Nothing here waits for the switch. The panel closes at once, and a failure that comes later
   * only reaches the log.
   */
  private changeNetwork = (network: Network): void => {
    // A tap on the selected network changes nothing and just closes the panel. If no network is
    // selected, the comparison gives `undefined`, so the tapped one counts as new.
    if (!CoreRepository.getSelectedNetwork()?.id.equals(network.id)) {
      // People see the state of the connection on the button that has opened this panel.
      NetworkService.switchNetwork(network).catch((failure) => logger.error('The network did not change', failure));
      // The caller is told even if the switch fails afterwards, so this call is no proof of a
      // connection.
      this.props.onChangeNetwork?.(network);
    }
    this.panel.current?.close();
  };

  /**
   * The height is counted in rows. Main networks have no caption, hence the `- 1`: five networks
   * of three types, main among them, need 5 + (3 - 1) / 2 = 6 rows. If another type loses or gains
   * its caption below, this sum must change too.
   */
  override render() {
    // A caption is half as high as a row.
    const { height, endRoom } = choicePanelSize(this.networks.length + (this.types.length - 1) / 2);
    return (
      <OverlayPanel
        button={{ label: Localize.t('global.close') }}
        height={height}
        id={SwitchNetworkOverlay.screenName}
        onClose={this.props.onClose}
        ref={this.panel}
        testID="switch-network-overlay"
        title={Localize.t('global.networks')}
      >
        <ScrollView contentContainerStyle={{ paddingBottom: endRoom }} showsVerticalScrollIndicator={false}>
          {this.types.map((type) => (
            <View key={type}>
              {type === NetworkType.Main ? null : <Caption isSection label={type} />}
              {this.networks
                // A network may have been removed by an update of the list.
                .filter((network) => network.isValid() && network.type === type)
                .map((network) => this.renderRow(network))}
            </View>
          ))}
        </ScrollView>
      </OverlayPanel>
    );
  }

  /**
   * `render` calls this only for networks that are still valid, so the fields can be read here
   * without another check.
   */
  private renderRow(network: Network) {
    const isCurrent = CoreRepository.getSelectedNetwork()?.id.equals(network.id);
    // The key comes from the network and not from its position, so a row keeps its identity when a
    // network above it is filtered out.
    return (
      <ChoiceRow
        checked={isCurrent}
        key={network.key}
        onPress={() => this.changeNetwork(network)}
        testID={`network-${network.key}`}
      >
        <View style={styles.network}>
          <NetworkDot color={network.color} size={AppSizes.scale(18)} />
          <View style={styles.texts}>
            <Text numberOfLines={1} style={AppStyles.pbold}>
              {network.name}
            </Text>
            <Text numberOfLines={1} style={styles.endpoint}>
              {network.defaultNode?.endpoint}
            </Text>
          </View>
        </View>
      </ChoiceRow>
    );
  }
}

/**
 * The texts take the width that the dot leaves. With `minWidth: 0` they may become narrower than
 * their content, so a long name or endpoint is cut to its one line.
 */
const styles = StyleService.create({
  network: { flexDirection: 'row', alignItems: 'center', gap: 12 },
  texts: { flex: 1, minWidth: 0 },
  endpoint: {
    marginTop: 2,
    fontFamily: AppFonts.base.familyMono,
    fontSize: AppFonts.subtext.size * 0.9,
    color: '$textSecondary',
  },
});
