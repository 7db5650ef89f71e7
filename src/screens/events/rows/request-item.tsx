/**
 * The row of a request from somebody else: to sign something, or to open a Kiplet.
 */
import { Text } from 'react-native';
import { AppStyles } from '#/app/theme';
import { Localize } from '#/base/localize';
import { FormatTime } from '#/base/localize/dates';
import { textOf } from '#/base/unknown';
import { openKiplet } from '#/services/kiplets/open-kiplet';
import { openReview } from '#/services/payload/open-review';
import { KipletOrigin, PayloadOrigin } from '#/services/payload/origins';
import { Payload } from '#/services/payload/payload';
import { name } from '#/services/read-reply';
import { Avatar, ListRow } from '#/ui/kit';
import { memoThemed } from '#/ui/kit/memo-themed';
import { styles } from './styles';

/**
 * Whether `kipletOf` finds something decides the text as well as what a press does: open the
 * Kiplet directly, or go to the review of the request.
 */
export const RequestItem = memoThemed(({ item }: { item: Payload }) => {
  const kiplet = kipletOf(item);
  // A Kiplet without a title gets the hint to open it for details here, whereas
  // `openRequestedKiplet` falls back to the text of `global.kiplet`.
  const [kind, description] = kiplet
    ? [Localize.t('global.kiplet'), kiplet.title ?? Localize.t('global.openForDetails')]
    : [item.getTransactionType(), Localize.t('global.signRequest')];
  // A missing time leaves its text empty instead of reaching `FormatTime`.
  const time = item.getRequestTime();
  return (
    <ListRow
      onPress={() => (kiplet ? openRequestedKiplet(item, kiplet) : review(item))}
      picture={<Avatar border name={item.getApplicationName()} size={40} source={{ uri: item.getApplicationIcon() }} />}
      style={styles.row}
      subtitle={
        <Text numberOfLines={1} style={[AppStyles.subtext, styles.requestLine]}>
          <Text style={styles.request}>{kind}</Text>
          {`\u00a0 - \u00a0${description}`}
        </Text>
      }
      testID={`sign-request-${item.getPayloadUUID()}`}
      title={item.getApplicationName()}
    >
      <Text style={styles.time}>{time && FormatTime(time)}</Text>
    </ListRow>
  );
});

/** The origin tells the backend where people have opened the request. */
const review = (item: Payload) => openReview(Payload.fromList(item, PayloadOrigin.EVENT_LIST));

interface RequestedKiplet {
  identifier: string;
  title?: string;
}

/** Finds the Kiplet that a request wants to open. Such a request looks like a sign-in. */
function kipletOf({ payload }: Payload): RequestedKiplet | undefined {
  // For other types this is `false`, and the request's JSON isn't read. An empty identifier counts
  // as none too, so such a sign-in is shown as a request to sign.
  const identifier = payload.tx_type === 'SignIn' && textOf(payload.request_json.kipletIdentifier);
  return identifier ? { identifier, title: name(payload.request_json.kipletTitle) } : undefined;
}

/**
 * Doesn't go through `openReview`, but passes the request's UUID along as the origin. The default
 * title only replaces `undefined`, not an empty title.
 */
const openRequestedKiplet = (item: Payload, { identifier, title = Localize.t('global.kiplet') }: RequestedKiplet) =>
  openKiplet({
    identifier,
    title,
    origin: KipletOrigin.EVENT_LIST,
    originData: { payload: item.getPayloadUUID() },
  });
