/**
 * The identity check that a Kiplet may ask for. Its vendor's screens exist on phones only, and the Kiplet is told so.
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
