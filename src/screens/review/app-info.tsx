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
import { Avatar, Icon, ReadMore, TextAvatar } from '#/ui/kit';

interface AppInfoProps {
  transaction: SignableTransaction;
  source: Account;
  payload: Payload;
}

export function AppInfo({ transaction, source, payload }: AppInfoProps) {
  const instruction = payload.getCustomInstruction();
  return (
    <View style={styles.container}>
      <View style={payload.isGenerated() ? styles.own : styles.requester} testID="requester">
        <View style={[styles.application, isShort && styles.onOneLine]}>
          <ApplicationIcon payload={payload} size={isShort ? 35 : 60} />
          {/* The logo of the app contains its name already. */}
          {isShort && payload.isGenerated() ? null : (
            <Text
              numberOfLines={payload.isGenerated() ? 2 : 1}
              style={[AppStyles.h5, styles.name, isShort ? AppStyles.flexShrink1 : AppStyles.textCenterAligned]}
            >
              {readable(payload.getApplicationName())}
            </Text>
          )}
        </View>
        {instruction ? (
          <View style={styles.details}>
            <Text style={[AppStyles.subtext, AppStyles.colorGrey]}>{Localize.t('global.details')}</Text>
            <ReadMore numberOfLines={4} textStyle={[AppStyles.subtext, AppStyles.textCenterAligned]}>
              {readable(instruction)}
            </ReadMore>
          </View>
        ) : null}
      </View>
      {transaction.Type === 'SignIn' ? null : <TypeOf source={source} transaction={transaction} />}
    </View>
  );
}

/** On a short screen, the requester takes less space, so that the recipient, the cost and the slide still fit. */
const isShort = AppSizes.screen.height < 800;

/** Only requests of the app itself show its logo. */
export function ApplicationIcon({ payload, size = 60 }: { payload: Payload; size?: number }) {
  if (payload.isGenerated()) {
    const logo = StyleService.getImageIfLightModeIfDarkMode('KelvoLogo', 'KelvoLogoLight');
    return <Image resizeMode="contain" source={logo} style={styles.logo} />;
  }
  const uri = payload.getApplicationIcon();
  return uri ? <Avatar border size={size} source={{ uri }} /> : <TextAvatar label={payload.getApplicationName()} />;
}

function TypeOf({ transaction, source }: Omit<AppInfoProps, 'payload'>) {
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

const styles = StyleService.create({
  logo: { width: AppSizes.scale(120), height: AppSizes.scale(40) },
  container: {
    alignItems: 'center',
    gap: isShort ? 5 : 10,
    paddingHorizontal: AppSizes.paddingSml,
    paddingBottom: isShort ? 10 : 15,
  },
  own: { alignSelf: 'stretch', alignItems: 'center', gap: isShort ? 5 : 10 },
  /** The border separates the requester's texts from those of the app. */
  requester: {
    alignSelf: 'stretch',
    alignItems: 'center',
    gap: isShort ? 2 : 8,
    padding: isShort ? 5 : 10,
    borderWidth: 1,
    borderColor: '$lightGrey',
    borderRadius: AppSizes.cardRadius,
    backgroundColor: '$background',
  },
  application: { alignItems: 'center', gap: 10, maxWidth: '100%' },
  name: { marginTop: 0, marginBottom: 0 },
  onOneLine: { flexDirection: 'row' },
  details: { alignSelf: 'stretch', alignItems: 'center' },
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
