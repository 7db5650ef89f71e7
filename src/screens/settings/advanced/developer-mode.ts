/**
 * Turns the developer mode on and off. It offers test networks, whose money is worth nothing, and allows screenshots.
 * Only the owner of the phone can turn it on. When it is turned off, the app returns to a network with real money.
 */

import { Prompt } from '#/app/dialogs';
import { SetFlagSecure } from '#/base/app-utils';
import { NetworkConfig } from '#/base/constants';
import { NetworkType } from '#/base/enums';
import { describeFailure } from '#/base/failure';
import { Localize } from '#/base/localize';
import { LoggerService } from '#/base/logger';
import { needsNetworkId } from '#/ledger/codec/network-id';
import { NetworkService } from '#/ledger/network/network-service';
import { askForPasscode } from '#/screens/overlays/account-key';
import { confirmInAlert } from '#/screens/overlays/alert/confirm-in-alert';
import type { Network } from '#/storage/models/network';
import { CoreRepository, NetworkRepository } from '#/storage/repositories';

/**
 * Handles the switch of the developer mode, with a separate path for each direction. Turning it on
 * needs a confirmation and then the passcode. Turning it off may first need a move to a main
 * network, which people must accept. Both paths end in `setDeveloperMode`, and a refusal on the
 * way leaves the setting as it was.
 */
const logger = LoggerService.createLogger('DeveloperMode');

/**
 * Failures of both paths end here, where they are logged and shown, so a caller needn't handle a
 * rejection.
 */
export async function onDeveloperModeChangeRequest(isOn: boolean): Promise<void> {
  try {
    if (isOn) await enableDeveloperMode();
    else await disableDeveloperMode();
  } catch (failure) {
    logger.error('The developer mode did not change', failure);
    Prompt(Localize.t('global.error'), describeFailure(failure));
  }
}

/**
 * The passcode is asked for after the warning is accepted, because `&&` stops at the first
 * refusal.
 */
async function enableDeveloperMode(): Promise<void> {
  const text = Localize.t('settings.developerModeEnabledWarning');
  const isMeant = await confirmInAlert({ type: 'warning', text });
  if (isMeant && (await askForPasscode(Localize.t('settings.developerMode')))) setDeveloperMode(true);
}

async function disableDeveloperMode(): Promise<void> {
  const current = CoreRepository.getSelectedNetwork();
  if (current && current.type !== NetworkType.Main) {
    // Found before the question, because the question names it. If there is none, the error comes
    // before anything has changed.
    const fallback = mainNetworkBeside(current);
    const names = { currentNetwork: current.name, defaultNetwork: fallback.name };
    const isMeant = await confirmInAlert({
      type: 'warning',
      title: Localize.t('settings.disablingDeveloperMode'),
      text: Localize.t('settings.disableDeveloperModeRevertNetworkWarning', names),
    });
    if (!isMeant) return;
    // The switch comes before the setting is saved. If it fails, the developer mode stays on, and
    // the app isn't left on a test network with the mode off.
    await NetworkService.switchNetwork(fallback);
  }
  setDeveloperMode(false);
}

/**
 * Chooses by the kind of network that is left: one that needs a network ID leads to the main
 * network configured as XAHAU, and another leads to the configured default. It throws if the
 * wanted network isn't stored.
 */
function mainNetworkBeside({ networkId }: Network): Network {
  const { networks, defaultNetworkId } = NetworkConfig;
  const xahau = networks.find(({ key }) => key === 'XAHAU');
  const wanted = needsNetworkId(networkId) ? xahau?.networkId : defaultNetworkId;
  const [network] = NetworkRepository.getNetworks({ type: NetworkType.Main, networkId: wanted });
  if (!network) throw new Error('Unable to find default network from config!');
  return network;
}

/**
 * The two values are opposites: with `true`, the secure flag is cleared, and with `false` it is
 * set again.
 */
function setDeveloperMode(developerMode: boolean): void {
  CoreRepository.saveSettings({ developerMode });
  SetFlagSecure(!developerMode);
}
