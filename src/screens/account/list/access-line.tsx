/**
 * Shows what the app can do with an account, and whether the other screens hide it.
 */
import { Text, View } from 'react-native';
import { AppFonts, AppStyles, type ImageName, StyleService } from '#/app/theme';
import { Localize } from '#/base/localize';
import type { accessAmong } from '#/screens/components/account-access';
import type { Account } from '#/storage/models/account';
import { Icon } from '#/ui/kit';

interface AccessLineProps {
  account: Account;
  accessOf: ReturnType<typeof accessAmong>;
}

export function AccessLine({ account, accessOf }: AccessLineProps) {
  const { text, icon } = accessOf(account);
  const readOnly = Localize.t('account.readOnly');
  const isWithoutKey = text === readOnly && account.flags?.disableMasterKey;
  return (
    <View style={styles.line}>
      <Fact icon={icon} text={isWithoutKey ? `${readOnly} (${Localize.t('account.masterKeyDisabled')})` : text} />
      {account.hidden ? <Fact icon="IconEyeOff" text={Localize.t('global.hidden')} /> : null}
    </View>
  );
}

function Fact({ icon, text }: { icon: ImageName; text: string }) {
  return (
    <View style={styles.fact}>
      <Icon name={icon} size={12} style={AppStyles.imgColorGrey} />
      <Text numberOfLines={1} style={styles.text}>
        {text}
      </Text>
    </View>
  );
}

const styles = StyleService.create({
  line: { flexDirection: 'row', gap: 10 },
  fact: { flexDirection: 'row', alignItems: 'center', flexShrink: 1, gap: 5 },
  text: {
    flexShrink: 1,
    fontFamily: AppFonts.base.family,
    fontSize: AppFonts.subtext.size * 0.9,
    color: '$textSecondary',
  },
});
