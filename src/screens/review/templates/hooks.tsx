/**
 * What hooks will do with the transaction, told by a page of the maker. The slide waits for it: it stands below, and would
 * move under the finger when the page gets its height.
 */
import { useEffect, useRef, useState } from 'react';
import { HooksExplainer } from '#/screens/components/hooks-explainer';
import { useHold } from './holds';
import type { TemplateProps } from './template-props';

/** As high as most of these pages are. */
const EXPECTED_HEIGHT = 150;
/** Milliseconds. A page that loads may never say that it is there; one that does may grow while it fills. */
const PATIENCE = 5000;
const PAUSE = 300;

export function Hooks({ source, payload, transaction }: Pick<TemplateProps, 'source' | 'payload' | 'transaction'>) {
  const [isAwaited, setIsAwaited] = useState(true);
  useHold(isAwaited);

  const timer = useRef<ReturnType<typeof setTimeout>>(undefined);
  const conclude = (delay: number) => {
    clearTimeout(timer.current);
    timer.current = setTimeout(() => setIsAwaited(false), delay);
  };
  // biome-ignore lint/correctness/useExhaustiveDependencies: once.
  useEffect(() => {
    conclude(PATIENCE);
    return () => clearTimeout(timer.current);
  }, []);

  return (
    <HooksExplainer
      account={source}
      expectedHeight={EXPECTED_HEIGHT}
      onError={() => conclude(0)}
      onShown={() => conclude(PAUSE)}
      origin="ReviewPayload"
      payload={payload}
      transaction={transaction}
    />
  );
}
