/**
 * Shows a whole address, so that people can compare or copy it.
 */
import { Text, View } from 'react-native';
import { copyText } from '#/app/dialogs/copy-text';
import { Localize } from '#/base/localize';
import { Button, LoadingIndicator } from '#/ui/kit';
import { styles } from './styles';

/** `address` is `undefined` while it loads. */
export function AddressBox({ address }: { address?: string }) {
  // The copy button is on screen while the address still loads, so a press can come before there
  // is anything to copy.
  const copy = () => {
    // Without an address, the press does nothing, and no message claims that something was copied.
    if (!address) return;
    // Passes the same string that the box shows. Nothing here waits for the copy to end.
    void copyText(address, Localize.t('account.publicKeyCopiedToClipboard'));
  };
  return (
    <>
      <View style={styles.addressBox}>
        {address ? (
          <Text selectable style={styles.address} testID="address-text">
            {address}
          </Text>
        ) : (
          <LoadingIndicator />
        )}
      </View>
      <View style={styles.copy}>
        <Button
          icon="IconClipboard"
          iconSize={14}
          label={Localize.t('account.copyAddress')}
          light
          onPress={copy}
          roundedSmall
        />
      </View>
    </>
  );
}
