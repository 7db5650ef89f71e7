/*
 * Draws a warning banner above an event when the advisory about its sender counts as dangerous.
 * Being in the contacts silences the banner, whatever the advisory says.
 */
import { Text, View } from 'react-native';
import { AppStyles } from '#/app/theme';
import { Localize } from '#/base/localize';
import { contactOf } from '#/services/contact-of';
import { styles } from './styles';
import { isDanger, type WidgetProps } from './widget-props';

/** Warns about a dangerous sender, unless it is one of the user's contacts. */
export function AdvisoryAlertWidget({ item, address, advisory }: WidgetProps) {
  // Not every event has an `Account`. Without one the contact check is skipped and the advisory
  // alone decides.
  const { Account: sender }: WidgetProps['item'] & { Account?: string } = item;
  const isKnown = sender !== undefined && sender !== address && contactOf(sender) !== undefined;
  if (isKnown || !isDanger(advisory)) return null;
  return (
    <View accessibilityRole="alert" style={styles.advisory} testID="advisory-alert">
      <Text style={[AppStyles.pbold, AppStyles.colorBlack]}>{Localize.t('global.alertDanger')}</Text>
      <Text style={styles.advisoryText}>
        {Localize.t('global.thisAccountIsReportedAsScamOrFraudulentAddressPleaseProceedWithCaution')}
      </Text>
    </View>
  );
}
