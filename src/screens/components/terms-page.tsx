/**
 * Shows the terms of use. The page reports its own version.
 */
import { WebLinks } from '#/base/endpoints';
import { Localize } from '#/base/localize';
import { parseRecord } from '#/base/unknown';
import { MakersPage } from './makers-page';

interface Props {
  /**
   * Called with `false` when the page begins to load, and with `true` when it has finished. A failure counts as
   * finished, so that nobody has to wait.
   */
  onLoad: (isLoaded: boolean) => void;
  onVersion: (version: number) => void;
}

export function TermsPage({ onLoad, onVersion }: Props) {
  return (
    <MakersPage
      address={WebLinks.TermOfUseURL}
      errorMessage={Localize.t('errors.unableToLoadTermOfService')}
      onLoadEnd={() => onLoad(true)}
      onLoadStart={() => onLoad(false)}
      onMessage={({ nativeEvent }) => {
        const { version } = parseRecord(nativeEvent.data);
        if (typeof version === 'number' && Number.isSafeInteger(version)) onVersion(version);
      }}
    />
  );
}
