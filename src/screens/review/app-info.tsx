/**
 * Shows who asks for the signature, and for what. The requester has written these texts.
 */
import { Image, Text, View } from 'react-native';
import { AppSizes, AppStyles, StyleService } from '#/app/theme';
import { readable } from '#/base/foreign-text';
import { Localize } from '#/base/localize';
import { ExplainerFactory, type SignableTransaction } from '#/ledger/model/factory';
import { InstanceTypes } from '#/ledger/model/types';
import type { Payload } from '#/services/payload/payload';
import type { Account } from '#/storage/models/account';
import { Avatar, Icon, ReadMore } from '#/ui/kit';

interface AppInfoProps {
  transaction: SignableTransaction;
  source: Account;
  payload: Payload;
  /** Takes less space, so that the recipient, the cost and the slide still fit. */
  isSmall: boolean;
  /** Called when people open or close a long instruction. */
  onToggle: (isOpen: boolean) => void;
}

/**
 * Puts the requester's icon, name and instruction in one box and the type of the transaction below
 * it. Requests of the app itself get the box without a border, and their small form leaves out the
 * name. A sign-in has no type row. The name, the instruction and the type label go through
 * `readable` before they are drawn as text.
 */
export function AppInfo({ transaction, source, payload, isSmall, onToggle }: AppInfoProps) {
  // An empty or missing instruction leaves out the whole block with its "details" caption.
  const instruction = payload.getCustomInstruction();
  return (
    <View style={[styles.container, isSmall && styles.containerSmall]}>
      <View
        style={[payload.isGenerated() ? styles.own : styles.requester, isSmall && styles.requesterSmall]}
        testID="requester"
      >
        <ApplicationIcon payload={payload} size={isSmall ? 35 : 60} />
        <View style={[styles.words, isSmall && styles.wordsSmall]}>
          {/* The logo of the app contains its name already. */}
          {isSmall && payload.isGenerated() ? null : (
            <Text numberOfLines={payload.isGenerated() ? 2 : 1} style={[AppStyles.h5, styles.name]}>
              {readable(payload.getApplicationName())}
            </Text>
          )}
          {instruction ? (
            <View style={[styles.details, isSmall && styles.detailsSmall]}>
              <Text style={[AppStyles.subtext, AppStyles.colorGrey]}>{Localize.t('global.details')}</Text>
              <View style={AppStyles.flexShrink1}>
                <ReadMore
                  numberOfLines={4}
                  onToggle={onToggle}
                  textStyle={[AppStyles.subtext, !isSmall && AppStyles.textCenterAligned]}
                >
                  {readable(instruction)}
                </ReadMore>
              </View>
            </View>
          ) : null}
        </View>
      </View>
      {transaction.Type === 'SignIn' ? null : <TypeOf source={source} transaction={transaction} />}
    </View>
  );
}

/** Only requests of the app itself show its logo. */
export function ApplicationIcon({ payload, size = 60 }: { payload: Payload; size?: number }) {
  // The logo has its own fixed measures in `styles.logo`, so `size` has no effect here. It counts
  // only for the avatar of another requester.
  if (payload.isGenerated()) {
    const logo = StyleService.getImageIfLightModeIfDarkMode('KelvoLogo', 'KelvoLogoLight');
    return <Image resizeMode="contain" source={logo} style={styles.logo} />;
  }
  // The icon is loaded from the address in the payload. The name goes along with it, so the avatar
  // has both to work with.
  return (
    <Avatar border name={payload.getApplicationName()} size={size} source={{ uri: payload.getApplicationIcon() }} />
  );
}

/**
 * Names the kind of transaction in words from its explainer, which is made for this transaction
 * and the signing account. A `FallbackTransaction` also gets an orange flask beside its label, so
 * that it stands out from the types that have a class of their own.
 */
function TypeOf({ transaction, source }: Pick<AppInfoProps, 'source' | 'transaction'>) {
  const label = ExplainerFactory.fromInstance(transaction, source).getEventsLabel();
  return (
    <View style={styles.type}>
      <Text style={[AppStyles.subtext, AppStyles.colorGrey]}>{Localize.t('global.type')}</Text>
      <View style={styles.label}>
        <Text numberOfLines={2} style={[AppStyles.subtext, AppStyles.bold, AppStyles.flexShrink1]}>
          {readable(label)}
        </Text>
        {transaction.InstanceType === InstanceTypes.FallbackTransaction ? (
          <Icon name="IconFlaskConical" size={15} style={AppStyles.imgColorOrange} />
        ) : null}
      </View>
    </View>
  );
}

/**
 * The small styles hold only what differs. They come later in the style arrays, so their values
 * win and the others remain. In a small `requester`, `paddingVertical: 5` replaces the upper and
 * lower part of `padding: 10`, while the sides keep 10. Changing the order in the arrays would
 * undo this for keys that both styles set, such as `gap` in `container`, which goes from 10 to 5.
 */
const styles = StyleService.create({
  logo: { width: AppSizes.scale(120), height: AppSizes.scale(40) },
  container: { alignItems: 'center', gap: 10, paddingHorizontal: AppSizes.paddingSml, paddingBottom: 15 },
  containerSmall: { gap: 5, paddingBottom: 5 },
  own: { alignSelf: 'stretch', alignItems: 'center', gap: 10 },
  /** The border separates the requester's texts from those of the app. */
  requester: {
    alignSelf: 'stretch',
    alignItems: 'center',
    gap: 10,
    padding: 10,
    borderWidth: 1,
    borderColor: '$lightGrey',
    borderRadius: AppSizes.cardRadius,
    backgroundColor: '$background',
  },
  requesterSmall: { flexDirection: 'row', justifyContent: 'center', paddingVertical: 5 },
  words: { alignItems: 'center', gap: 8, maxWidth: '100%' },
  wordsSmall: { alignItems: 'flex-start', gap: 0, flexShrink: 1 },
  name: { marginTop: 0, marginBottom: 0 },
  details: { alignItems: 'center', maxWidth: '100%' },
  detailsSmall: { flexDirection: 'row', alignItems: 'flex-start', gap: 5 },
  type: { flexDirection: 'row', alignItems: 'center', justifyContent: 'center', gap: 10, maxWidth: '100%' },
  label: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: 5,
    flexShrink: 1,
    paddingHorizontal: 10,
    paddingVertical: 5,
    backgroundColor: '$lightGrey',
    borderRadius: AppSizes.borderRadius,
  },
});
