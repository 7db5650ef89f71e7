/** The lists that the home screen can show. */
export const ASSETS_CATEGORY = { Tokens: 'Tokens', NFTs: 'NFTs' } as const;
export type ASSETS_CATEGORY = (typeof ASSETS_CATEGORY)[keyof typeof ASSETS_CATEGORY];
