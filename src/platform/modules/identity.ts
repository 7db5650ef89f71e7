/**
 * The identity check that a Kiplet may ask for. It needs screens that exist on phones only, so the Kiplet gets an
 * error.
 */
interface IdentityCheck {
  sessionUrl: string;
  branding?: { themeColor: string; buttonCornerRadius: number };
}

export const VeriffSdk = {
  launchVeriff: async (_check: IdentityCheck) => ({
    status: 'STATUS_ERROR',
    error: 'The identity check is not available on this device.',
  }),
};
