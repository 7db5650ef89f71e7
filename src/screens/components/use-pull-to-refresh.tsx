/**
 * Lets people pull down a list to load it again. The phone pulses when the loading begins and when it ends.
 */
import { useState } from 'react';
import { RefreshControl } from 'react-native';
import { VibrateHapticFeedback } from '#/app/dialogs';
import { StyleService } from '#/app/theme';
import { CoreRepository } from '#/storage/repositories';

function pulse(): void {
  if (CoreRepository.getSettings().hapticFeedback) VibrateHapticFeedback('impactLight');
}

/** Returns the `refreshControl` of the list. Without `load`, people can't pull the list. */
export function usePullToRefresh(load?: () => Promise<void>) {
  const [isPulled, setIsPulled] = useState(false);
  if (!load) return undefined;

  const refresh = async () => {
    setIsPulled(true);
    pulse();
    await load();
    pulse();
    setIsPulled(false);
  };
  return <RefreshControl onRefresh={refresh} refreshing={isPulled} tintColor={StyleService.value('$contrast')} />;
}
