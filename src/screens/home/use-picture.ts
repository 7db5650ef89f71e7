/**
 * Checks whether the picture of a token exists. The pictures come from many servers, and a lot of them never load.
 */
import { useEffect, useState } from 'react';
import { Image } from 'react-native';

/** Returns `false` after the picture at `address` has failed to load. */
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
