/**
 * Shows what an app of somebody else may do, and lets people end this.
 */
import { Component } from 'react';
import { Linking, Text, View } from 'react-native';
import { Prompt, tellOutcome } from '#/app/dialogs';
import { confirm } from '#/app/dialogs/questions';
import { Navigator } from '#/app/navigation/navigator';
import { AppStyles, StyleService } from '#/app/theme';
import { AppScreens } from '#/base/constants';
import { quote } from '#/base/foreign-text';
import { Localize } from '#/base/localize';
import { dayjs } from '#/base/localize/dates';
import { LoggerService } from '#/base/logger';
import { StringTypeCheck } from '#/base/strings';
import { needed } from '#/base/within';
import { Navigation, type Options } from '#/platform/navigation';
import { Page } from '#/screens/components/page';
import { SettingsRows } from '#/screens/components/settings-rows';
import type { ThirdPartyApp } from '#/services/backend-replies';
import { BackendService } from '#/services/backend-service';
import { openKiplet } from '#/services/kiplets/open-kiplet';
import { KipletOrigin } from '#/services/payload/origins';
import { Avatar, Button, Caption, Icon } from '#/ui/kit';

/**
 * Also the props that the list's `AppRow` hands on when it opens this page, so a field added here
 * has to be supplied there too.
 */
export interface EditThirdPartyAppProps {
  thirdPartyApp: ThirdPartyApp;
  /**
   * Called once the backend has revoked the permission, possibly after people have left this page.
   * The list uses it to drop the app.
   */
  onRevoke: (thirdPartyApp: ThirdPartyApp) => void;
}

/** All apps have the same permissions, because the backend has no others. */
const grants = [
  ['settings.seeAddress', true],
  ['settings.sendPushNotifications', true],
  ['settings.accessBalances', false],
  ['settings.signOnYourBehalf', false],
] as const;

/**
 * Pairs a key of the app's `urls` with the label of its row. The order here is the order on the
 * page.
 */
const links = [
  ['homepage', 'global.website'],
  ['support', 'global.support'],
  ['privacy', 'global.privacyPolicy'],
  ['terms', 'global.termsAndConditions'],
] as const;

const logger = LoggerService.createLogger('EditThirdPartyApp');
/**
 * The check for a missing time matters, because `dayjs(undefined)` is the current moment and would
 * be shown as if it were a real date.
 */
const formatTime = (time?: string) => (time ? dayjs(time).format('YYYY-MM-DD HH:mm') : '');

/**
 * Ignores an address that isn't a valid URL, and tells people if the system can't open a valid
 * one. So it doesn't reject for a failed opening, and the rows can call it without handling
 * errors.
 */
async function openLink(url: string): Promise<void> {
  if (!StringTypeCheck.isValidURL(url)) return;
  try {
    await Linking.openURL(url);
  } catch {
    Prompt(Localize.t('global.error'), Localize.t('global.unableToOpenUrl', { url }));
  }
}

export class EditThirdPartyAppView extends Component<EditThirdPartyAppProps, { isRevokingAccess: boolean }> {
  static screenName = AppScreens.Settings.ThirdPartyApps.Edit;
  static options: Options = { bottomTabs: { visible: false } };

  /**
   * Goes back to `false` only after a failure. After a success the button stays busy until the
   * page has been removed.
   */
  override state = { isRevokingAccess: false };

  /**
   * Nothing is sent before people have confirmed. An app without a name is called by its id, as in
   * the title of the page.
   */
  private onRevokeAccessPress = async (): Promise<void> => {
    const { name, id } = this.props.thirdPartyApp.app;
    const isMeant = await confirm({
      title: Localize.t('global.warning'),
      message: Localize.t('settings.areYouSureYouWantRevokeAccess', { appName: quote(name ?? String(id)) }),
      proceed: Localize.t('global.doIt'),
      style: 'destructive',
    });
    if (isMeant) await this.revokeAccess();
  };

  private async revokeAccess(): Promise<void> {
    const { thirdPartyApp, onRevoke } = this.props;
    const { app, report } = thirdPartyApp;
    // Has to exist before the request starts, so that leaving the page during the request is
    // noticed.
    const stay = Navigation.untilLeft(EditThirdPartyAppView.screenName);
    this.setState({ isRevokingAccess: true });
    try {
      // `onRevoke` hangs on the request itself and not on `needed`, so the list also loses the app
      // if the answer arrives after `needed` has given up. An error thrown by `onRevoke` ends up
      // in the same `catch` as a failed request.
      const revoked = BackendService.revokeThirdPartyPermission(app.id).then(() => onRevoke(thirdPartyApp));
      await needed(revoked);
    } catch (failure) {
      logger.error('revokeThirdPartyPermission', failure);
      // Frees the button, so that people can try again on the same page.
      this.setState({ isRevokingAccess: false });
      tellOutcome(stay, Localize.t('global.error'), Localize.t('settings.unableToRevokeAppAccess'));
      return;
    }
    // Read before the page is removed, because the removal may itself count as leaving. If people
    // left during the request, no Kiplet opens over what they are doing now; the same holds for an
    // app without `report`.
    const identifier = stay.aborted ? undefined : report;
    await Navigator.remove(this);
    // Opens a Kiplet in which people can report the app.
    if (identifier) await openKiplet({ identifier, params: { appId: app.id }, origin: KipletOrigin.VORN });
  }

  override render() {
    const { app, grant, urls } = this.props.thirdPartyApp;
    const revoke = (
      <Button
        isLoading={this.state.isRevokingAccess}
        label={Localize.t('settings.revokeAccess')}
        numberOfLines={1}
        onPress={this.onRevokeAccessPress}
        red
        testID="revoke-button"
      />
    );
    // An empty array makes `flatMap` drop a link without an address. With only `homepage` and
    // `terms` set, two rows remain, in that order; with none, the heading above the rows
    // disappears as well.
    const offered = links.flatMap(([name, label]) => {
      const url = urls[name];
      return url ? { label: Localize.t(label), onPress: () => openLink(url) } : [];
    });
    // A validity of 1 is shown with the word for one day, and other numbers, 0 included, with the
    // plural. An undefined validity gives an empty value instead of the text "undefined".
    return (
      <Page footer={revoke} testID="edit-third-party-app-view" title={app.name ?? String(app.id)}>
        <View style={styles.details}>
          <Avatar name={app.name ?? String(app.id)} size={70} source={{ uri: app.icon }} />
          <Text style={AppStyles.pbold}>{`${Localize.t('global.details')}:`}</Text>
          <Text style={[AppStyles.p, AppStyles.textCenterAligned]}>{app.description}</Text>
        </View>
        <Caption isSection label={Localize.t('global.grants')} />
        {grants.map(([label, isGranted]) => (
          <View key={label} style={styles.grant}>
            <Icon
              name={isGranted ? 'IconCheck' : 'IconX'}
              size={20}
              style={isGranted ? AppStyles.imgColorGreen : AppStyles.imgColorRed}
            />
            <Text style={[AppStyles.p, AppStyles.flex1]}>{Localize.t(label)}</Text>
          </View>
        ))}
        <Caption isSection label={Localize.t('global.permission')} />
        <SettingsRows
          rows={[
            { label: `${Localize.t('settings.accessExpires')}:`, value: formatTime(grant.expires) },
            {
              label: `${Localize.t('settings.accessDuration')}:`,
              value:
                grant.validity === undefined
                  ? ''
                  : `${grant.validity} ${Localize.t(grant.validity === 1 ? 'global.day' : 'global.days')}`,
            },
            { label: `${Localize.t('settings.accessGranted')}:`, value: formatTime(grant.issued) },
          ]}
        />
        {offered.length > 0 ? <Caption isSection label={Localize.t('settings.developerInformation')} /> : null}
        <SettingsRows rows={offered} />
      </Page>
    );
  }
}

const styles = StyleService.create({
  details: { alignItems: 'center', gap: 10 },
  grant: { flexDirection: 'row', alignItems: 'center', gap: 10, minHeight: 40 },
});
