/**
 * Shown when the account has no tokens. Explains what they are.
 */
import { Text, View } from 'react-native';
import { Navigator } from '#/app/navigation/navigator';
import { AppStyles } from '#/app/theme';
import { AppScreens } from '#/base/constants';
import { Localize } from '#/base/localize';
import { NetworkService } from '#/ledger/network/network-service';
import { Icon, InfoMessage, TouchableDebounce } from '#/ui/kit';
import { styles } from './styles';

/**
 * Takes the name of the native asset from the network service at each render, and puts it into the
 * warning, the link and the help text alike. The longer explanation stays off this view: a press
 * on the link hands it to the help modal.
 */
export function ListEmpty() {
  const nativeAsset = NetworkService.getNativeAsset();
  // Used twice, as the text of the link and as the title passed to the modal, so both have the
  // same wording.
  const title = Localize.t('home.whatAreOtherAssets', { nativeAsset });
  const content = Localize.t('home.otherAssetsDesc', { nativeAsset });
  return (
    <View style={styles.empty} testID="tokens-list-empty-view">
      <InfoMessage label={Localize.t('home.youDonNotHaveOtherAssets', { nativeAsset })} type="warning" />
      <TouchableDebounce
        onPress={() => Navigator.showModal(AppScreens.Modal.Help, { title, content })}
        style={styles.explanation}
      >
        <Icon name="IconInfo" size={20} style={AppStyles.imgColorGrey} />
        <Text style={[AppStyles.subtext, AppStyles.link]}>{title}</Text>
      </TouchableDebounce>
    </View>
  );
}
