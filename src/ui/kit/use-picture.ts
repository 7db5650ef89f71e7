/**
 * Checks whether a picture exists. The pictures of tokens and apps come from many servers, and a lot of them never load.
 */
import { useEffect, useState } from 'react';
import { Image } from 'react-native';
import { growingPause } from '#/platform/growing-pause';

/** Returns `false` after the picture at `address` has failed to load, until a later attempt succeeds. */
export function usePicture(address?: string): boolean {
  const [missing, setMissing] = useState<string>();
  useEffect(() => {
    if (!address) return;
    let isWanted = true;
    let pause: ReturnType<typeof setTimeout>;
    const look = async (attempt: number) => {
      const isThere = await Image.prefetch(address).catch(() => undefined);
      if (!isWanted) return;
      setMissing(isThere ? undefined : address);
      // A picture that is too large will always be.
      if (isThere === undefined) pause = setTimeout(look, growingPause(attempt), attempt + 1);
    };
    void look(1);
    return () => {
      isWanted = false;
      clearTimeout(pause);
    };
  }, [address]);
  return !address || missing !== address;
}
