/**
 * Gives a control its own page element, and also passes that element to the `ref` of the control's owner.
 */
import { type Ref, type RefObject, useCallback, useRef } from 'react';

export function useElement<Kind extends HTMLElement>(
  ownersRef: Ref<unknown> | undefined,
): [RefObject<Kind | null>, { ref: (node: unknown) => void }] {
  const element = useRef<Kind | null>(null);
  const ref = useCallback(
    (node: unknown) => {
      element.current = node as Kind | null;
      if (typeof ownersRef === 'function') return ownersRef(node);
      if (ownersRef) ownersRef.current = node;
    },
    [ownersRef],
  );
  return [element, { ref }];
}
