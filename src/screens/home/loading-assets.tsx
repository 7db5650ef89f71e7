/**
 * Shown until the ledger has told what the account has. If that takes too long, people read the reason and can try
 * again. A late answer still counts.
 */
import { useEffect, useState } from 'react';
import { View } from 'react-native';
import { AppStyles } from '#/app/theme';
import { LONGEST_WAIT } from '#/base/within';
import { NetworkService } from '#/ledger/network/network-service';
import { LoadFailure } from '#/screens/components/load-failure';
import { LoadingIndicator } from '#/ui/kit';

/** `failure` is the text for the case that no answer comes. */
export function LoadingAssets({ failure }: { failure: string }) {
  const [isLate, setLate] = useState(false);
  useEffect(() => {
    if (isLate) return;
    const timer = setTimeout(() => setLate(true), LONGEST_WAIT * 1000);
    return () => clearTimeout(timer);
  }, [isLate]);

  const retry = () => {
    setLate(false);
    // All questions that wait for an answer are asked again on the new connection.
    NetworkService.tryAgain();
  };
  return (
    <View style={AppStyles.paddingVerticalSml}>
      {isLate ? <LoadFailure label={failure} onRetry={retry} /> : <LoadingIndicator size="large" />}
    </View>
  );
}
