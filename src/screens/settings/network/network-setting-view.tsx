/**
 * The nodes of each network. People can choose the one that the app uses first.
 */
import { Component } from 'react';
import { Prompt } from '#/app/dialogs';
import { Navigator } from '#/app/navigation/navigator';
import { AppScreens } from '#/base/constants';
import { Localize } from '#/base/localize';
import { LoggerService } from '#/base/logger';
import { NetworkService } from '#/ledger/network/network-service';
import type { Options } from '#/platform/navigation';
import { Frame } from '#/screens/components/frame';
import { NodeList } from '#/screens/components/node-list/node-list';
import { offeredNetworks } from '#/screens/settings/offered-networks';
import type { Node } from '#/storage/models/node';
import { NetworkRepository } from '#/storage/repositories';
import type { NetworkChanges } from '#/storage/repositories/network-repository';
import { InfoMessage } from '#/ui/kit';

/**
 * Lists the offered networks with their nodes and stores a pressed node as the default of its
 * network. The component has no state: `sectionsOf` reads the repository during each render, so
 * the handlers change the stored data and then call `forceUpdate`. The button in the header opens
 * an overlay that updates the networks, and its result comes back to `onSuccessSync`.
 */
const logger = LoggerService.createLogger('NetworkSetting');

/** The oldest node comes first, so that new nodes don't move the others. */
const sectionsOf = () =>
  offeredNetworks().map(({ name, color, defaultNode, nodes }) => ({
    title: name,
    color,
    defaultNode,
    data: [...nodes].sort((one, other) => one.registerAt.getTime() - other.registerAt.getTime()),
  }));

export class NetworkSettingView extends Component {
  static screenName = AppScreens.Settings.Network.List;
  static options: Options = { bottomTabs: { visible: false } };

  /**
   * The network is found through the node's owners, because the list passes nothing but the node.
   */
  private onNodePress = async (node: Node): Promise<void> => {
    const [network] = node.owners;
    if (!network) throw new Error('Node does not have linked network object');
    // With a single node there is nothing to choose, so people get an explanation and not a press
    // without effect.
    if (network.nodes.length === 1) {
      Prompt(Localize.t('global.notice'), Localize.t('settings.networkHaveOnlyOneNodeAsDefault'));
      return;
    }
    // Compared by endpoint. A press on the current default does nothing, which avoids a needless
    // write and a new connection.
    if (node.endpoint === network.defaultNode?.endpoint) return;
    try {
      // The update must be finished before `forceUpdate`, because the render reads the default
      // node from the repository.
      await NetworkRepository.update({ id: network.id, defaultNode: node });
      this.forceUpdate();
      // Switching to the same network makes the app take up the new node. For a network that isn't
      // in use, storing the default is enough. The IDs are objects, so they are compared with
      // `equals`.
      if (NetworkService.getNetwork().id.equals(network.id)) await NetworkService.switchNetwork(network);
    } catch (failure) {
      logger.error('The default node did not change', failure);
      Prompt(Localize.t('global.error'), Localize.t('global.unexpectedErrorOccurred'));
    }
  };

  private showNetworkRailsSync = (): void => {
    Navigator.showOverlay(AppScreens.Overlay.NetworkRailsSync, { onSuccessSync: this.onSuccessSync });
  };

  /**
   * An object without keys means that nothing was changed, so people are told that all is up to
   * date and the list isn't rendered again.
   */
  private onSuccessSync = (changes: NetworkChanges): void => {
    if (Object.keys(changes).length === 0) {
      Prompt(Localize.t('settings.everythingIsUpdateToDate'), Localize.t('settings.networkAreUpdateToDate'));
      return;
    }
    this.forceUpdate();
    Prompt(Localize.t('global.success'), Localize.t('settings.networkRailsSuccessfullyUpdated'));
  };

  /**
   * The sections are computed here and not kept, so a developer mode or a set of nodes that has
   * changed is taken into account at the next render.
   */
  override render() {
    return (
      <Frame
        action={{ icon: 'IconRefresh', iconSize: 21, onPress: this.showNetworkRailsSync, testID: 'sync-button' }}
        testID="network-settings-view"
        title={Localize.t('settings.networkSettings')}
      >
        <InfoMessage flat label={Localize.t('settings.changeDefaultNodeInfo')} type="neutral" />
        <NodeList dataSource={sectionsOf()} onItemPress={this.onNodePress} />
      </Frame>
    );
  }
}
