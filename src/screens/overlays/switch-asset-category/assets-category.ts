/** What the home screen can list. */
export const ASSETS_CATEGORY = { Tokens: 'Tokens', NFTs: 'NFTs' } as const;
export type ASSETS_CATEGORY = (typeof ASSETS_CATEGORY)[keyof typeof ASSETS_CATEGORY];
