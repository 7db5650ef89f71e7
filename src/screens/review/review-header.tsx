import { View } from 'react-native';
import { AppSizes, StyleService } from '#/app/theme';
import { Localize } from '#/base/localize';
import type { SignableTransaction } from '#/ledger/model/factory';
import { NetworkLabel } from '#/screens/components/network-label/network-label';
import { SheetHeader } from '#/ui/kit';

interface ReviewHeaderProps {
  onClose: () => void;
  transaction?: SignableTransaction;
}

export function ReviewHeader({ onClose, transaction }: ReviewHeaderProps) {
  const title = transaction?.Type === 'SignIn' ? 'global.signIn' : 'global.reviewTransaction';
  return (
    <View style={styles.header}>
      <SheetHeader
        button={{ label: Localize.t('global.close'), onPress: onClose, testID: 'close-button' }}
        title={Localize.t(title)}
      >
        <NetworkLabel containerStyle={styles.network} type="both" />
      </SheetHeader>
    </View>
  );
}

const styles = StyleService.create({
  header: { alignSelf: 'stretch', paddingHorizontal: AppSizes.paddingSml, paddingTop: 10 },
  network: { justifyContent: 'flex-start' },
});
