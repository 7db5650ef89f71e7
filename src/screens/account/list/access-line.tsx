/**
 * Shows what the app can do with an account, and whether the other screens hide it.
 */
import { View } from 'react-native';
import { StyleService } from '#/app/theme';
import { Localize } from '#/base/localize';
import type { accessAmong } from '#/screens/components/account-access';
import { AccountFact } from '#/screens/components/account-fact';
import type { Account } from '#/storage/models/account';

interface AccessLineProps {
  account: Account;
  accessOf: ReturnType<typeof accessAmong>;
}

export function AccessLine({ account, accessOf }: AccessLineProps) {
  const { text, icon } = accessOf(account);
  const readOnly = Localize.t('account.readOnly');
  // The comparison holds only while `accessAmong` takes its read-only text from the same
  // translation key. An account with a disabled master key that the app can sign for through a
  // regular key has the text `Full access`, so it gets no addition. The flags can be absent, and
  // then the plain text stays.
  const isWithoutKey = text === readOnly && account.flags?.disableMasterKey;
  return (
    <View style={styles.line}>
      <AccountFact
        icon={icon}
        text={isWithoutKey ? `${readOnly} (${Localize.t('account.masterKeyDisabled')})` : text}
      />
      {account.hidden ? <AccountFact icon="IconEyeOff" text={Localize.t('global.hidden')} /> : null}
    </View>
  );
}

const styles = StyleService.create({
  line: { flexDirection: 'row', gap: 10 },
});
