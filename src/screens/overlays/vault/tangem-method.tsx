/**
 * Lets the account's card sign. The dialog of the card reader tells people what to do.
 */
import { useEffect, useRef } from 'react';
import { Text, View } from 'react-native';
import { AppStyles } from '#/app/theme';
import { Localize } from '#/base/localize';
import { cardOf } from '#/screens/account/card-of';
import { SecretPanel } from '#/screens/components/secret-panel/secret-panel';
import { AuthMethods } from '#/services/signing/signature';
import { LoadingIndicator } from '#/ui/kit';
import { useMethods } from './methods-context';
import { styles } from './styles';

/**
 * Needs no press to begin: signing starts when this method mounts, and the panel only shows the
 * account and a way to cancel.
 */
export function TangemMethod() {
  const methods = useMethods();
  const { preferredSigner, purpose, dismiss } = methods;
  // The overlay builds a new context value on every render. The ref keeps the first one, so the
  // effect can do without dependencies.
  const atStart = useRef(methods);

  // With the context value as a dependency, each render of the overlay would ask the card to sign
  // again.
  useEffect(() => {
    const { sign, preferredSigner } = atStart.current;
    void sign(AuthMethods.TANGEM, { tangemCard: cardOf(preferredSigner) });
  }, []);

  return (
    <SecretPanel onCancel={dismiss} purpose={purpose} testID="tangem-method" title={Localize.t('global.signing')}>
      <Text style={[AppStyles.p, styles.question]}>
        {Localize.t('global.signWith')}
        <Text style={styles.account}>{` "${preferredSigner.label}"`}</Text>
      </Text>
      <View style={styles.card}>
        <LoadingIndicator />
      </View>
    </SecretPanel>
  );
}
