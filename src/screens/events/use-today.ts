/**
 * The present day, for a list that may stay open past midnight.
 */
import { useEffect, useState } from 'react';
import { onReturn } from '#/app/state/on-return';

const MINUTE_MS = 60_000;

export function useToday(): Date {
  const [today, setToday] = useState(() => new Date());

  useEffect(() => {
    const look = () => {
      const now = new Date();
      setToday((known) => (known.toDateString() === now.toDateString() ? known : now));
    };
    const timer = setInterval(look, MINUTE_MS);
    // While the device sleeps, timers stand still.
    const stopListening = onReturn(look);
    return () => {
      clearInterval(timer);
      stopListening();
    };
  }, []);

  return today;
}
