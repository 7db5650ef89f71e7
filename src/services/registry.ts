/**
 * The services of the app. At the first launch, all their `initialize` functions get the settings record and run at the
 * same time, so none may need another one to be ready. If the app is launched again in the same process, `reinstate`
 * brings a service back to its first state.
 */
import { NavigationService } from '#/app/navigation/navigation-service';
import { AppService } from '#/app/state/app-service';
import { StyleService } from '#/app/theme';
import { LoggerService } from '#/base/logger';
import { LedgerService } from '#/ledger/network/ledger-service';
import { NetworkService } from '#/ledger/network/network-service';
import { AccountService } from './account-service';
import { ApiService } from './api-service';
import { AuthenticationService } from './authentication-service';
import { BackendService } from './backend-service';
import { LinkingService } from './links/linking-service';
import { SignedRequests } from './payload/signed-requests';
import { PushAccounts } from './push-accounts';
import { PushNotificationsService } from './push-notifications-service';
import { Registration } from './registration';
import { ResolverService } from './resolver-service';

export const Services = {
  AccountService,
  ApiService,
  AppService,
  AuthenticationService,
  BackendService,
  LedgerService,
  LinkingService,
  LoggerService,
  NavigationService,
  NetworkService,
  PushAccounts,
  PushNotificationsService,
  Registration,
  ResolverService,
  SignedRequests,
  StyleService,
};
