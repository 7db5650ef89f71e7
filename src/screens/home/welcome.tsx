/**
 * The home screen for people who have no account yet. It shows the ways to get one.
 */
import { useEffect, useState } from 'react';
import { Image, Text, View } from 'react-native';
import { Navigator } from '#/app/navigation/navigator';
import { AppStyles, StyleService } from '#/app/theme';
import { TangemSdk } from '#/base/card';
import { AppScreens } from '#/base/constants';
import { Localize } from '#/base/localize';
import { afterInteractions } from '#/platform/interactions';
import { BackgroundShapes, Button } from '#/ui/kit';
import { styles } from './styles';

/**
 * Creating and importing an account are offered on every phone. The card button depends on
 * `canReadCards`, so it can appear or vanish while the screen is open, when the reader is switched
 * on or off.
 */
export function Welcome() {
  const canReadCards = useCardReader();
  return (
    <View style={styles.container} testID="home-tab-empty-view">
      <BackgroundShapes style={styles.shapes} />
      <View style={styles.welcomeTexts}>
        <Image source={StyleService.getImage('KelvoLogo')} style={styles.welcomeLogo} />
        <Text accessibilityRole="header" style={[AppStyles.h3, AppStyles.textCenterAligned]}>
          {Localize.t('onboarding.v2homepage_noacc1')}
        </Text>
        <Text style={[AppStyles.p, styles.welcomeText]}>{Localize.t('onboarding.v2homepage_noacc2')}</Text>
      </View>
      <View style={styles.welcomeButtons}>
        <Button
          icon="IconCreate"
          label={Localize.t('account.generateNewAccount')}
          onPress={() => Navigator.push(AppScreens.Account.Generate)}
          testID="add-account-button"
        />
        <Button
          icon="IconImport"
          label={Localize.t('account.importExisting')}
          onPress={() => Navigator.push(AppScreens.Account.Import)}
          secondary
          testID="add-account-button-import"
        />
        {canReadCards ? (
          <>
            <Text style={styles.or}>{Localize.capitals(Localize.t('global.or'))}</Text>
            <Button
              contrast
              icon="IconTangem"
              label={Localize.t('account.addTangemCard')}
              onPress={addCard}
              testID="add-account-button-tangem"
            />
          </>
        ) : null}
      </View>
    </View>
  );
}

/** The next screen reads the card by itself, as soon as it has stopped moving. */
function addCard(): void {
  // Gives the variable a value for the type checker. The promise below runs its function
  // immediately, so `tellReady` is already the real `resolve` when `push` is called.
  let tellReady: (answer: unknown) => void = () => {};
  const NavigationReadyPromise = new Promise((resolve) => {
    tellReady = resolve;
  });
  // The new screen needs the promise among its props, but only the result of this very `push` can
  // fulfil it. That is why `resolve` is taken out of the promise first.
  Navigator.push(AppScreens.Account.Add, { DefaultTangem: true, NavigationReadyPromise }).then(tellReady);
}

/** Returns `true` when the phone can read cards now. */
function useCardReader(): boolean {
  // Both start as `false`, so the card button stays hidden until the phone has answered.
  const [status, setStatus] = useState({ support: false, enabled: false });
  useEffect(() => {
    // The event tells only whether the reader is on, so `support` is kept from the state before.
    // An event alone can't make the button appear while `support` is `false`.
    const changes = TangemSdk.addListener('NFCStateChange', ({ enabled }) => setStatus((now) => ({ ...now, enabled })));
    // A failed reading leaves the state as it is, and the other two buttons go on working.
    const reading = afterInteractions(() => TangemSdk.getNFCStatus().then(setStatus, () => {}));
    // Ends the listener and cancels the reading when the screen goes away.
    return () => {
      changes?.remove();
      reading.cancel();
    };
  }, []);
  // A phone with a reader that is switched off has `support` but not `enabled`, and gets `false`.
  return status.support && status.enabled;
}
