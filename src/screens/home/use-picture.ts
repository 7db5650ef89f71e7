/**
 * Pictures of tokens come from all over the world, and many of them never arrive.
 */
import { useEffect, useState } from 'react';
import { Image } from 'react-native';

/** False once the picture at the address has failed to load. */
export function usePicture(address?: string): boolean {
  const [missing, setMissing] = useState<string>();
  useEffect(() => {
    if (!address) return;
    let isWanted = true;
    Image.prefetch(address).catch(() => isWanted && setMissing(address));
    return () => {
      isWanted = false;
    };
  }, [address]);
  return !address || missing !== address;
}
