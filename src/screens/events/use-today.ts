/**
 * The current day, for lists that may be open after midnight.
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
    // Timers stop while the device sleeps.
    const stopListening = onReturn(look);
    return () => {
      clearInterval(timer);
      stopListening();
    };
  }, []);

  return today;
}
