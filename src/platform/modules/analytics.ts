/**
 * Usage events. There is no service that collects them: they appear in the browser's console, at its most detailed
 * level.
 */
let collecting = false;

function report(event: string, parameters?: object): void {
  if (collecting) console.debug('Analytics:', event, parameters ?? '');
}

export const Analytics = {
  setCollectionEnabled(enabled: boolean): void {
    collecting = enabled;
  },
  logEvent: report,
  logScreenView: (screen: string) => report('screen_view', { screen_name: screen }),
};
