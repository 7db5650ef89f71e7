/**
 * Explains why vaults should get the newest encryption.
 */
import { Component } from 'react';
import { Image, Text } from 'react-native';
import { AppSizes, AppStyles, StyleService } from '#/app/theme';
import { AppScreens } from '#/base/constants';
import { Localize } from '#/base/localize';
import { ExplanationPage } from '#/screens/overlays/explanation-page';
import { InfoMessage, Spacer } from '#/ui/kit';

/**
 * Takes no props and keeps no state, so opening it needs nothing but its id. It only informs:
 * nothing here starts a migration or reports back to a caller.
 */
export class MigrationExplainModal extends Component {
  static screenName = AppScreens.Modal.MigrationExplain;

  /**
   * The texts are looked up on each render and not when the module loads, so they follow the
   * language in use at that moment.
   */
  override render() {
    return (
      <ExplanationPage id={MigrationExplainModal.screenName} title={Localize.t('account.updateEncryption')}>
        <Image source={StyleService.getImage('ImageEncryptionMigration')} style={styles.image} />
        <Spacer size={30} />
        <Text style={[AppStyles.pbold, AppStyles.textCenterAligned]}>
          {Localize.t('account.whyUseThisNewEncryptionMethod')}
        </Text>
        <Spacer size={20} />
        <Text style={[AppStyles.p, AppStyles.textCenterAligned]}>{Localize.t('account.newEncryptionExplain')}</Text>
        <Spacer size={20} />
        <InfoMessage label={Localize.t('account.doNotTurnOffYourPhoneOrQuiteWhileMigration')} type="error" />
      </ExplanationPage>
    );
  }
}

/**
 * Declared below the class, which works because `render` runs after the whole module has loaded. A
 * static field that read it would fail.
 */
const styles = StyleService.create({
  image: { width: AppSizes.scale(280), height: AppSizes.scale(120), alignSelf: 'center', resizeMode: 'contain' },
});
