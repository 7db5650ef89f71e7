/**
 * Opens the links that start the app or that arrive while it runs.
 */
import { Toast } from '#/app/dialogs';
import { NavigationService, RootType } from '#/app/navigation/navigation-service';
import { AppService } from '#/app/state/app-service';
import { Localize } from '#/base/localize';
import { latePart } from '#/platform/late-parts';
import { Linking } from '#/platform/linking';
import { AuthenticationService } from '#/services/authentication-service';
import { Interruptions } from '#/services/interruptions';
import { Arrivals } from './arrivals';

const { makeRoom } = Arrivals;
const loadReading = latePart(() => Promise.all([import('./read-text'), import('./open-reading')]));

class LinkingServiceClass {
  private subscription?: { remove(): void };
  private initialURL?: string;

  /** Waits until the first run is finished. */
  async initialize(): Promise<void> {
    AuthenticationService.onceUnlocked(async () => {
      await this.checkInitialDeepLink();
      // The news of a release would cover what the link opens, or be closed by it unread.
      await Interruptions.untilIdle();
      await AppService.checkVersionChange();
    });
    NavigationService.on('setRoot', (root) => {
      this.subscription?.remove();
      const isReady = root === RootType.DefaultRoot;
      this.subscription = isReady ? Linking.addEventListener('url', ({ url }) => this.handle(url)) : undefined;
    });
  }

  /** Opens the link that has started the app, once. */
  async checkInitialDeepLink(): Promise<void> {
    const url = await Linking.getInitialURL();
    if (!url || url === this.initialURL) return;
    this.initialURL = url;
    this.handle(url);
  }

  handle(url: string): void {
    Arrivals.add(url, async () => {
      const [{ readText }, { isOpen, openReading, refusalOf, targetOf }] = await loadReading();
      const reading = readText(url);
      // Makes room before the backend is told that the request was opened, and before the network changes for it.
      const target = targetOf(reading);
      if (!target) Toast(refusalOf(reading) ?? Localize.t('global.cannotOpenLink'));
      else if (!isOpen(reading) && (await makeRoom(target))) {
        await openReading(reading, { origin: 'DEEP_LINK', kipletData: { url }, makeRoom });
      }
    });
  }
}

export const LinkingService = new LinkingServiceClass();
