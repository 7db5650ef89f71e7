/**
 * What hooks will do with the transaction, told by a page of the maker. The slide waits for it: it stands below, and would
 * move under the finger when the page gets its height.
 */
import { useEffect, useRef, useState } from 'react';
import { HooksExplainer } from '#/screens/components/hooks-explainer';
import { Card, JsonTree } from '#/ui/kit';
import { useHold } from './holds';
import type { TemplateProps } from './template-props';

/** As high as most of these pages are. */
const EXPECTED_HEIGHT = 150;
/** Milliseconds. A page that loads may never say that it is there; one that does may grow while it fills. */
const PATIENCE = 5000;
const PAUSE = 300;

export function Hooks({ source, payload, transaction }: Pick<TemplateProps, 'source' | 'payload' | 'transaction'>) {
  const [page, setPage] = useState<'awaited' | 'shown' | 'missing'>('awaited');
  useHold(page === 'awaited');

  const timer = useRef<ReturnType<typeof setTimeout>>(undefined);
  const conclude = (state: typeof page, delay: number) => {
    clearTimeout(timer.current);
    timer.current = setTimeout(() => setPage(state), delay);
  };
  // biome-ignore lint/correctness/useExhaustiveDependencies: once.
  useEffect(() => {
    conclude('missing', PATIENCE);
    return () => clearTimeout(timer.current);
  }, []);

  return (
    <>
      <HooksExplainer
        account={source}
        expectedHeight={EXPECTED_HEIGHT}
        onError={() => conclude('missing', 0)}
        onShown={() => conclude('shown', PAUSE)}
        origin="ReviewPayload"
        payload={payload}
        transaction={transaction}
      />
      {page === 'missing' && transaction.Type === 'SetHook' ? (
        // Nobody installs a hook without having seen anything of it.
        <Card>
          <JsonTree data={transaction.JsonForSigning.Hooks} />
        </Card>
      ) : null}
    </>
  );
}
