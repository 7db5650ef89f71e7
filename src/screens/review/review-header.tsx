/*
 * Draws the top of the review: a title, the network label and a button that calls onClose from the
 * review context, so it must be rendered inside that context.
 */
import { View } from 'react-native';
import { AppSizes, StyleService } from '#/app/theme';
import { Localize } from '#/base/localize';
import { NetworkLabel } from '#/screens/components/network-label/network-label';
import { SheetHeader } from '#/ui/kit';
import { useReview } from './review-context';

export function ReviewHeader() {
  const { session, onClose } = useReview();
  // Only a sign-in has its own title. Any other type, pseudo transactions included, is called a
  // transaction.
  const title = session.payload.getTransactionType() === 'SignIn' ? 'global.signIn' : 'global.reviewTransaction';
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
