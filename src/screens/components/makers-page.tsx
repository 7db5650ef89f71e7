/**
 * A web page of the app's maker, in the user's language and in the colours of the app.
 */
import { StyleService } from '#/app/theme';
import { Localize } from '#/base/localize';
import { WebViewBrowser, type WebViewBrowserProps } from '#/ui/kit';

interface MakersPageProps extends Omit<WebViewBrowserProps, 'source'> {
  /** The address of the page, without the language. */
  address: string;
}

export function MakersPage({ address, ...props }: MakersPageProps) {
  const uri = `${address}/${Localize.getCurrentLocale()}`;
  const headers = { 'X-Kelvo-Style': StyleService.getCurrentTheme() };
  return <WebViewBrowser source={{ uri, headers }} startInLoadingState {...props} />;
}
