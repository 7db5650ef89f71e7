/**
 * The credits for the work that the app is based on.
 */
import { Component } from 'react';
import { AppScreens } from '#/base/constants';
import { WebLinks } from '#/base/endpoints';
import { Localize } from '#/base/localize';
import type { Options } from '#/platform/navigation';
import { Frame } from '#/screens/components/frame';
import { MakersPage } from '#/screens/components/makers-page';

/**
 * The frame supplies the title, and `MakersPage` gets the address along with the message for a
 * failure. Both texts are translated during the render, so they are in the language that is set at
 * that time.
 */
export class CreditsView extends Component {
  static screenName = AppScreens.Settings.Credits;
  static options: Options = { bottomTabs: { visible: false } };

  override render() {
    return (
      <Frame testID="credits-view" title={Localize.t('settings.credits')}>
        <MakersPage address={WebLinks.CreditsURL} errorMessage={Localize.t('errors.unableToLoadCredits')} />
      </Frame>
    );
  }
}
