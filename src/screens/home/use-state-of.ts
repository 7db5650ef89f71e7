/**
 * State that belongs to one account, for a component that stays on the screen when the user switches to another
 * account. The state then starts again with its initial value. A change that comes late, for the account before, has no
 * effect.
 */
import { useState } from 'react';

export function useStateOf<Value>(address: string, initial: Value): [Value, (value: Value) => void] {
  const [state, setState] = useState({ address, value: initial });
  const isCurrent = state.address === address;
  if (!isCurrent) setState({ address, value: initial });
  const change = (value: Value) => setState((last) => (last.address === address ? { address, value } : last));
  return [isCurrent ? state.value : initial, change];
}
