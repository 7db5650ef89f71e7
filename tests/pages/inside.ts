/**
 * Runs beside the app, and puts the code behind the screens on `window.inside`. With it, tests open screens that take
 * many taps to reach, and read what no screen shows.
 */
import { Navigator } from '#/app/navigation/navigator';
import { TangemSdk } from '#/base/card';
import { LoggerService } from '#/base/logger';
import { AccountLib } from '#/ledger/account';
import { NetworkService } from '#/ledger/network/network-service';
import { disk } from '#/platform/disk';
import { BiometricModule } from '#/platform/modules/biometric';
import { BackendService } from '#/services/backend-service';
import { ResolverService } from '#/services/resolver-service';
import {
  AccountRepository,
  ContactRepository,
  CoreRepository,
  NetworkRepository,
  ProfileRepository,
} from '#/storage/repositories';
import { Vault } from '#/storage/vault';

export const inside = {
  AccountLib,
  /** Returns a trust line of the selected account, by the id of its token. */
  findLine: (token: string) =>
    CoreRepository.getDefaultAccount()?.lines?.find(({ currency }) => currency?.id === token),
  AccountRepository,
  BackendService,
  BiometricModule,
  ContactRepository,
  CoreRepository,
  disk,
  LoggerService,
  Navigator,
  NetworkRepository,
  NetworkService,
  ProfileRepository,
  ResolverService,
  TangemSdk,
  Vault,
};

Object.assign(window, { inside });
