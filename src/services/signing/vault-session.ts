/**
 * One opening of the vault. It gives one signature or none, whatever keypad, sensor and Cancel do at the same time.
 */
import type { Signature, VaultRequest } from './signature';

export interface VaultCallbacks {
  onSign: (result: Signature['result'], serviceFeeTx?: Signature['serviceFeeTx']) => void;
  /** The user has given up. */
  onDismissed: () => void;
}

export class VaultSession {
  private isSigning = false;
  private isAnswered = false;

  constructor(private readonly request: VaultRequest & VaultCallbacks) {}

  /**
   * After "wrongKey" another may be tried. "ignored" is what comes beside another attempt, or when all is over: it ends
   * without a word.
   */
  async sign(
    make: (request: VaultRequest) => Promise<Signature | undefined>,
  ): Promise<'signed' | 'wrongKey' | 'ignored'> {
    if (this.isSigning || this.isOver()) return 'ignored';
    this.isSigning = true;
    try {
      const signature = await make(this.request);
      if (this.isOver()) return 'ignored';
      if (!signature) return 'wrongKey';
      this.answer(signature);
      return 'signed';
    } catch (failure) {
      if (this.isOver()) return 'ignored';
      throw failure;
    } finally {
      this.isSigning = false;
    }
  }

  dismiss(): void {
    if (this.isAnswered) return;
    this.isAnswered = true;
    this.request.onDismissed();
  }

  /** Whoever asked may have gone without waiting for the vault to close. */
  private isOver(): boolean {
    return this.isAnswered || this.request.transaction.isAborted;
  }

  private answer({ result, serviceFeeTx }: Signature): void {
    this.isAnswered = true;
    this.request.onSign(result, serviceFeeTx);
  }
}
