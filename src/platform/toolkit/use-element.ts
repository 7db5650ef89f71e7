/**
 * The page element behind a control, for the control itself as well as for the owner's reference to it.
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
