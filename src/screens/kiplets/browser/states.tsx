/**
 * What people see while a Kiplet's page can't be used: it is loading, has failed, or doesn't run here.
 */
import type { ReactNode } from 'react';
import { Image, Text, View } from 'react-native';
import { openAddress } from '#/app/dialogs/open-address';
import { AppStyles, StyleService } from '#/app/theme';
import { Localize } from '#/base/localize';
import { useAnnouncement } from '#/screens/components/use-announcement';
import type { Kiplet } from '#/screens/kiplets/session';
import { CoreRepository, NetworkRepository } from '#/storage/repositories';
import { Avatar, Button, HeartBeatAnimation, Icon, InfoMessage, LoadingIndicator } from '#/ui/kit';
import { styles } from './styles';

interface LoadingViewProps {
  kiplet: Kiplet;
  isSlow: boolean;
  onForceShow: () => void;
}

/**
 * While loading is at its usual pace, the icon beats, or an indicator turns if there is no icon.
 * Once `isSlow` is set, the beating stops, the icon fades to an opacity of 0.2, and a text with a
 * possible way out appears below it.
 */
export function LoadingView({ kiplet: { title, icon, supportUrl }, isSlow, onForceShow }: LoadingViewProps) {
  return (
    <View style={styles.state} testID="kiplet-loading-view">
      {icon ? (
        <HeartBeatAnimation animated={!isSlow}>
          <View style={isSlow && styles.slowIcon}>
            <Avatar containerStyle={styles.icon} name={title} size={80} source={{ uri: icon }} />
          </View>
        </HeartBeatAnimation>
      ) : (
        <LoadingIndicator size="large" />
      )}
      {isSlow ? <Slow onForceShow={onForceShow} supportUrl={supportUrl} /> : null}
    </View>
  );
}

/**
 * A component of its own, so that the announcement belongs to the moment when loading becomes
 * slow. Hooks can't be called conditionally inside `LoadingView`.
 */
function Slow({ supportUrl, onForceShow }: { supportUrl?: string; onForceShow: () => void }) {
  const { developerMode } = CoreRepository.getSettings();
  const text = Localize.t(
    developerMode ? 'kiplet.theKipletLoaderHasNotBeenResolved' : 'kiplet.theKipletHasNotBeenFullyLoaded',
  );
  useAnnouncement(text);
  // Without an address for support, or with an empty one, this is falsy and people see the text
  // without a button.
  const help = supportUrl && {
    label: Localize.t('kiplet.contactDeveloper'),
    onPress: () => void openAddress(supportUrl),
  };
  // Developer mode wins: a developer gets the button that shows the page anyway, even if the
  // Kiplet has an address for support. Others get the contact button or none. There is never more
  // than one button.
  const action = developerMode ? { label: Localize.t('kiplet.forceShowKiplet'), onPress: onForceShow } : help;
  return (
    <>
      <Message>{text}</Message>
      {action ? <Button {...action} roundedSmall secondary /> : null}
    </>
  );
}

/**
 * Shared by the slow loading view and the network notice, so that their explanations look alike.
 */
const Message = ({ children }: { children: ReactNode }) => (
  <Text style={[AppStyles.p, AppStyles.textCenterAligned, styles.quiet]}>{children}</Text>
);

/**
 * The default keeps the word "undefined" out of the announcement below, which joins the heading
 * and the message into one text.
 */
export function KipletErrorView({ message = '', onRetry }: { message?: string; onRetry: () => void }) {
  const heading = Localize.t('global.unableToLoadKiplet');
  useAnnouncement(`${heading} ${message}`);
  return (
    <View style={styles.state} testID="kiplet-error-view">
      <Text style={[AppStyles.pbold, AppStyles.textCenterAligned]}>{heading}</Text>
      <Text style={[AppStyles.monoSubText, AppStyles.textCenterAligned]}>{message}</Text>
      <Button
        icon="IconRefresh"
        iconSize={14}
        label={Localize.t('global.tryAgain')}
        onPress={onRetry}
        roundedSmall
        secondary
      />
    </View>
  );
}

/**
 * The browser shows this before it looks at networks or failures. `onAddAccount` closes the
 * browser first, so people leave the Kiplet when they press the button.
 */
export const NoAccountView = ({ onAddAccount }: { onAddAccount: () => void }) => (
  <View style={styles.state}>
    <Icon name="IconInfo" size={80} style={AppStyles.imgColorRed} />
    <Text style={AppStyles.h5}>{Localize.t('global.noAccountConfigured')}</Text>
    <InfoMessage
      actionButtonIcon="IconPlus"
      actionButtonLabel={Localize.t('account.addAccount')}
      label={Localize.t('global.pleaseAddAccountToAccessKiplet')}
      onActionButtonPress={onAddAccount}
      type="neutral"
    />
  </View>
);

/** The arrow points at the button in the header with which people can change the network. */
export function OtherNetworkView({ networks }: { networks: string[] }) {
  // Kept in a constant because the same words are announced and shown.
  const heading = Localize.t('kiplet.kipletSupportNetworkError');
  useAnnouncement(heading);
  // The list starts from the networks that the wallet knows and keeps those that the Kiplet names.
  // If the Kiplet names A and X, and the wallet knows A and B, only A is listed. The order is that
  // of the repository, and with an empty list people see just the texts.
  return (
    <View style={styles.notice} testID="kiplet-network-view">
      <Image source={StyleService.getImage('ImageArrowUp')} style={styles.arrow} />
      <Text style={[AppStyles.pbold, AppStyles.textCenterAligned]}>{heading}</Text>
      <Message>{Localize.t('kiplet.switchToSupportedNetworks')}</Message>
      {NetworkRepository.findAll()
        .filter(({ key }) => networks.includes(key))
        .map(({ key, name }) => (
          <Text key={key} style={AppStyles.pbold}>
            {name}
          </Text>
        ))}
    </View>
  );
}
