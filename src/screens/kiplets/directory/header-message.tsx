/**
 * A message of the maker above the directory. After people have closed it, only newer messages are shown.
 */
import { Text, View } from 'react-native';
import { AppStyles } from '#/app/theme';
import { Localize } from '#/base/localize';
import { Preferences } from '#/base/preferences';
import type { KipletStore } from '#/services/backend-replies';
import { KipletOrigin } from '#/services/payload/origins';
import { Card, Icon, TouchableDebounce } from '#/ui/kit';
import { AppItem } from './app-item';
import { styles } from './styles';

const { KIPLET_STORE_IGNORE_MESSAGE_ID: ignored } = Preferences.keys;

type Message = KipletStore['message'];

/** Only numbers have an order. Any other id is new if it isn't the last one that people have closed. */
function isNew(id: string | number, last: string): boolean {
  const isOrdered = Number.isFinite(Number(id)) && Number.isFinite(Number(last));
  return isOrdered ? Number(id) > Number(last) : String(id) !== last;
}

/**
 * Returns the message, or `undefined` if people have closed it or a later one. Without an answer of the storage, there
 * is no message either.
 */
export async function unlessPutAway(message: Message): Promise<Message> {
  if (!message?.id) return undefined;
  try {
    const last = await Preferences.get(ignored);
    return !last || isNew(message.id, last) ? message : undefined;
  } catch {
    return undefined;
  }
}

export function rememberPutAway(message: Message): void {
  if (message) Preferences.set(ignored, String(message.id)).catch(() => {});
}

interface HeaderMessageProps {
  message: NonNullable<Message>;
  onClose: () => void;
}

export function HeaderMessage({ message, onClose }: HeaderMessageProps) {
  return (
    <Card style={styles.message} testID="kiplets-message">
      <View style={styles.messageHeader}>
        <Text style={[AppStyles.subtext, AppStyles.bold, AppStyles.flex1]}>{message.title}</Text>
        <TouchableDebounce
          accessibilityLabel={Localize.t('global.close')}
          hitSlop={{ top: 20, bottom: 20, left: 20, right: 20 }}
          onPress={onClose}
        >
          <Icon name="IconX" size={20} style={styles.closeIcon} />
        </TouchableDebounce>
      </View>
      {message.app ? (
        <AppItem action="LUNCH" item={message.app} origin={KipletOrigin.KIPLET_STORE_MESSAGE} />
      ) : (
        <Text style={[AppStyles.subtext, styles.messageText]}>{message.content}</Text>
      )}
    </Card>
  );
}
