/**
 * A hook for components that show tokens.
 */
import { listen } from '#/base/listen';
import { CurrencyRepository, TrustLineRepository } from '#/storage/repositories';
import { useCount } from './use-returns';

/** Many changes come at once, so `onChange` is called only once per frame. */
function followTokens(onChange: () => void): () => void {
  let frame = 0;
  const update = () => {
    cancelAnimationFrame(frame);
    frame = requestAnimationFrame(onChange);
  };
  const stops = [
    listen(TrustLineRepository, 'trustLineUpdate', update),
    listen(CurrencyRepository, 'currencyDetailsUpdate', update),
    () => cancelAnimationFrame(frame),
  ];
  return () => stops.forEach((stop) => void stop());
}

/** Draws the component again when names, pictures, marks or the order of tokens have changed. */
export const useTokenUpdates = (): void => void useCount(followTokens);
