/**
 * One opening of the vault. It returns one signature or none, whatever the user does with keypad, sensor and Cancel at
 * the same time.
 */
import type { Signature, VaultRequest } from './signature';

export interface VaultCallbacks {
  onSign: (result: Signature['result'], serviceFeeTx?: Signature['serviceFeeTx']) => void;
  /** Called when the user has cancelled. */
  onDismissed: () => void;
}

export class VaultSession {
  private isSigning = false;
  private isAnswered = false;

  constructor(private readonly request: VaultRequest & VaultCallbacks) {}

  /**
   * After "wrongKey", another key may be tried. "ignored" means that another attempt is running or that the session is
   * over.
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
      this.isAnswered = true;
      this.request.onSign(signature.result, signature.serviceFeeTx);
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

  /** The caller may be gone without having closed the vault. */
  private isOver(): boolean {
    return this.isAnswered || this.request.transaction.isAborted;
  }
}
