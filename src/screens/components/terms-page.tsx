/**
 * The terms of use, which tell their own version.
 */
import { WebLinks } from '#/base/endpoints';
import { Localize } from '#/base/localize';
import { MakersPage } from './makers-page';

interface Props {
  /** False while it loads, also once more. A page that couldn't be had counts as loaded: nobody has to wait for it. */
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
        const version = versionIn(nativeEvent.data);
        if (version !== undefined) onVersion(version);
      }}
    />
  );
}

/** The page says `{"version": 3}`. Whatever else it says is none of ours. */
function versionIn(message: string): number | undefined {
  try {
    const { version } = Object(JSON.parse(message));
    return Number.isSafeInteger(version) ? version : undefined;
  } catch {
    return undefined;
  }
}
