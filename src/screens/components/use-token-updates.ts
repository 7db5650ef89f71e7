import { useEffect, useReducer } from 'react';
import { CurrencyRepository, TrustLineRepository } from '#/storage/repositories';

/**
 * Draws the component again when names, pictures, marks or the order of tokens have changed. Many changes come at once,
 * so this happens only once per frame.
 */
export function useTokenUpdates(): void {
  const [, redraw] = useReducer((count: number) => count + 1, 0);
  useEffect(() => {
    let frame = 0;
    const update = () => {
      cancelAnimationFrame(frame);
      frame = requestAnimationFrame(redraw);
    };
    TrustLineRepository.on('trustLineUpdate', update);
    CurrencyRepository.on('currencyDetailsUpdate', update);
    return () => {
      cancelAnimationFrame(frame);
      TrustLineRepository.off('trustLineUpdate', update);
      CurrencyRepository.off('currencyDetailsUpdate', update);
    };
  }, []);
}
