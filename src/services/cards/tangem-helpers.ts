/**
 * Reads the data of a scanned card. The card's account stores this data.
 */
import { EllipticCurve, type TangemCard } from '#/base/card';
import { AccountLib } from '#/ledger/account';

/** The ways in which a card can be protected. */
export const TangemSecurity = {
  LongTap: 'LongTap',
  Passcode: 'Passcode',
  AccessCode: 'AccessCode',
} as const;
export type TangemSecurity = (typeof TangemSecurity)[keyof typeof TangemSecurity];

/** The path of the key that signs, on cards that derive keys. */
export const DefaultDerivationPaths = "m/44'/144'/0'/0/0";

const isHDWalletAllowed = ({ settings }: TangemCard): boolean => settings?.isHDWalletAllowed ?? false;

export const TangemHelpers = {
  /** Chooses the curve for a new wallet. */
  GetPreferCurve(supportedCurves?: string[]): string {
    const [first = EllipticCurve.Secp256k1] = supportedCurves ?? [];
    return supportedCurves?.includes(EllipticCurve.Secp256k1) ? EllipticCurve.Secp256k1 : first;
  },

  /** Returns the key in the card's own form. */
  GetWalletPublicKey({ wallets, walletPublicKey }: TangemCard): string {
    const key = wallets?.[0] ? wallets[0].publicKey : walletPublicKey;
    if (!key) throw new Error('Unable to found walletPublicKey in card data!');
    return key;
  },

  /** Returns the key of the card's account in the ledger's form. */
  GetWalletDerivedPublicKey(card: TangemCard): string {
    const key = isHDWalletAllowed(card)
      ? derivedKey(card.wallets?.[0]?.derivedKeys)
      : TangemHelpers.GetWalletPublicKey(card);
    return AccountLib.utils.compressPubKey(key);
  },

  GetCardSecurityOptions({ settings }: TangemCard): Record<TangemSecurity, boolean> {
    return {
      [TangemSecurity.LongTap]: true,
      [TangemSecurity.Passcode]: settings?.isSettingPasscodeAllowed ?? false,
      [TangemSecurity.AccessCode]: settings?.isSettingAccessCodeAllowed ?? false,
    };
  },

  GetCardEnforcedSecurity(card: TangemCard): TangemSecurity {
    if (card.isPasscodeSet) return TangemSecurity.Passcode;
    if (card.isAccessCodeSet) return TangemSecurity.AccessCode;
    return 'isPin2Default' in card && !card.isPin2Default ? TangemSecurity.Passcode : TangemSecurity.LongTap;
  },

  GetCardId({ cardId }: TangemCard): string {
    if (!cardId) throw new Error('Unable to found cardId in card data!');
    return cardId;
  },

  GetHDWalletStatus: isHDWalletAllowed,

  /** Returns the options with which the card signs a hash. */
  GetSignOptions(card: TangemCard, hash: string) {
    return {
      cardId: TangemHelpers.GetCardId(card),
      walletPublicKey: TangemHelpers.GetWalletPublicKey(card),
      hashes: [hash],
      ...(isHDWalletAllowed(card) && { derivationPath: DefaultDerivationPaths }),
    };
  },
};

/** Some cards return an object whose keys are paths in JSON, others a pair of a path and its key. */
function derivedKey(keys: unknown): string {
  const [path, key] = Array.isArray(keys) ? keys : (Object.entries(Object(keys)).map(readPath)[0] ?? []);
  const { publicKey } = Object(path === DefaultDerivationPaths ? key : undefined);
  if (!publicKey) throw new Error('HDWallet, No derived keys present in the card');
  return publicKey;
}

function readPath([name, key]: [string, unknown]): [path: unknown, key: unknown] {
  try {
    return [Object(JSON.parse(name)).rawPath, key];
  } catch {
    return [undefined, key];
  }
}
