/**
 * Connects the vault with the components that ask the user for a key.
 */
import { createContext, useContext } from 'react';
import type { TangemCard } from '#/base/card';
import type { AuthMethods } from '#/services/signing/signature';
import type { AvailableSigners } from '#/services/signing/signers';
import type { Account } from '#/storage/models/account';

interface SigningKey {
  encryptionKey?: string;
  tangemCard?: TangemCard;
  /** Called if the user wants to try again after a wrong key. */
  onRetry?: () => void;
}

export interface Methods extends AvailableSigners {
  /** A short text that says what is signed. */
  purpose: string;
  /** `true` while a key is signing. */
  isSigning: boolean;
  /** Resolves to `false` if the key was wrong and people may try another one. */
  sign: (method: AuthMethods, options: SigningKey) => Promise<boolean>;
  onInvalidAuth: (method: AuthMethods, onRetry?: () => void) => void;
  onPreferredSignerSelect: (account: Account) => void;
  /** Closes the vault without a signature. */
  dismiss: () => void;
}

export const MethodsContext = createContext<Methods | undefined>(undefined);

export function useMethods(): Methods {
  const methods = useContext(MethodsContext);
  if (!methods) throw new Error('This is shown by the vault only.');
  return methods;
}
