import { useEffect, useReducer } from 'react';
import { CurrencyRepository, TrustLineRepository } from '#/storage/repositories';

/** Draws again when a name, a picture, a mark or the order has changed. They come in swarms: once a frame is enough. */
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
