/**
 * A message of the maker above the directory. After people have closed it, only newer messages are shown.
 */
import { useEffect, useState } from 'react';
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

export function HeaderMessage({ message }: Pick<KipletStore, 'message'>) {
  const id = message?.id;
  const [shown, setShown] = useState<string | number>();

  useEffect(() => {
    let isCurrent = true;
    const look = async () => {
      const last = await Preferences.get(ignored);
      if (isCurrent) setShown(id && (!last || Number(id) > Number(last)) ? id : undefined);
    };
    look().catch(() => {});
    return () => {
      isCurrent = false;
    };
  }, [id]);

  if (!message || shown !== id) return null;
  const putAway = () => {
    setShown(undefined);
    Preferences.set(ignored, String(id)).catch(() => {});
  };
  return (
    <Card style={styles.message} testID="kiplets-message">
      <View style={styles.messageHeader}>
        <Text style={[AppStyles.subtext, AppStyles.bold, AppStyles.flex1]}>{message.title}</Text>
        <TouchableDebounce
          accessibilityLabel={Localize.t('global.close')}
          hitSlop={{ top: 20, bottom: 20, left: 20, right: 20 }}
          onPress={putAway}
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
