/**
 * A short text with an icon below the name of an account. It says what the app can do with the account, or that the
 * account is hidden.
 */
import { Text, View } from 'react-native';
import { AppFonts, AppStyles, type ImageName, StyleService } from '#/app/theme';
import { Icon } from '#/ui/kit';

export function AccountFact({ icon, text }: { icon: ImageName; text: string }) {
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
  fact: { flexDirection: 'row', alignItems: 'center', flexShrink: 1, gap: 5 },
  text: {
    flexShrink: 1,
    fontFamily: AppFonts.base.family,
    fontSize: AppFonts.subtext.size * 0.9,
    color: '$textSecondary',
  },
});
