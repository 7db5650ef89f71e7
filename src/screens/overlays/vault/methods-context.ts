/**
 * The way from the vault to what asks the user for his secret.
 */
import { createContext, useContext } from 'react';
import type { Card } from '#/base/card';
import type { AuthMethods } from '#/services/signing/signature';
import type { Signers } from '#/services/signing/signers';
import type { Account } from '#/storage/models/account';

interface SigningKey {
  encryptionKey?: string;
  tangemCard?: Card;
  /** The user wants to try another one. */
  onRetry?: () => void;
}

export interface Methods extends Signers {
  /** What is signed, in one line. */
  purpose: string;
  /** A key is at work. */
  isSigning: boolean;
  /** Answers whether that was all. Otherwise the key was a wrong one, and another may be tried. */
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
