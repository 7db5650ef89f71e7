/**
 * Shows a web page of the app's maker that explains what hooks do with the transaction. The slide is below the page and
 * would move when the page gets its height, so it waits for that.
 */
import { useEffect, useRef, useState } from 'react';
import { HooksExplainer } from '#/screens/components/hooks-explainer';
import { useHold } from './holds';
import type { TemplateProps } from './template-props';

/** Pixels. Most of these pages are as high as that. */
const EXPECTED_HEIGHT = 20;
/**
 * Milliseconds to wait for the page, because it may never report its height. After each report, the slide only waits
 * for `PAUSE`, because the page may still grow.
 */
const PATIENCE = 5000;
const PAUSE = 300;

export function Hooks({ source, payload, transaction }: TemplateProps) {
  const [isAwaited, setIsAwaited] = useState(true);
  useHold(isAwaited);

  const timer = useRef<ReturnType<typeof setTimeout>>(undefined);
  const conclude = (delay: number) => {
    clearTimeout(timer.current);
    timer.current = setTimeout(() => setIsAwaited(false), delay);
  };
  // biome-ignore lint/correctness/useExhaustiveDependencies: runs once, at the start.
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
