/**
 * Shows a web page of the app's maker that explains what hooks do with a transaction. The page reports its height, and
 * asks for the transaction.
 */
import { useRef, useState } from 'react';
import { Share } from 'react-native';
import { openAddress } from '#/app/dialogs/open-address';
import { Navigator } from '#/app/navigation/navigator';
import { AppSizes, StyleService } from '#/app/theme';
import { AppScreens } from '#/base/constants';
import { WebLinks } from '#/base/endpoints';
import { readableText } from '#/base/foreign-text';
import { Localize } from '#/base/localize';
import { StringTypeCheck } from '#/base/strings';
import { parseRecord, recordOf } from '#/base/unknown';
import type { BaseTransaction } from '#/ledger/model/transaction';
import { NetworkService } from '#/ledger/network/network-service';
import type { WebView } from '#/platform/web-view';
import type { Payload } from '#/services/payload/payload';
import type { Account } from '#/storage/models/account';
import { WebViewBrowser } from '#/ui/kit';

interface HooksExplainerProps {
  account: Account;
  payload?: Payload;
  transaction?: BaseTransaction;
  origin?: 'TransactionDetails' | 'ReviewPayload';
  /** The height in pixels until the page reports its own one. Without it, the page is invisible until then. */
  expectedHeight?: number;
  /** Called each time the page reports its height. */
  onShown?: () => void;
  onError?: () => void;
}

/**
 * The page drives this component through messages: it reports its height, asks for facts about the
 * transaction, or names one of the `commands`.
 */
export function HooksExplainer(props: HooksExplainerProps) {
  const page = useRef<WebView>(null);
  // `expectedHeight` is only the initial value. Later changes of the prop have no effect.
  const [height, setHeight] = useState(props.expectedHeight ?? 0);

  // One message can carry both a height and a command. The fields besides these two go to the
  // command.
  const answer = (text: string) => {
    const { layout, command, ...message } = parseRecord(text);
    const told = recordOf(layout).height;
    if (typeof told === 'number') {
      setHeight(told);
      props.onShown?.();
    }
    // `getparams` is handled here because its answer needs the reference to the page. The reply
    // repeats the command's name next to the facts. For other commands, `Object.hasOwn` keeps
    // inherited names such as `toString` from being called.
    if (command === 'getparams') page.current?.postMessage(JSON.stringify({ command, ...factsOf(props) }));
    else if (typeof command === 'string' && Object.hasOwn(commands, command)) commands[command]?.(message, props);
  };

  const isShown = height > 0;
  // Until a height is known, the page stays mounted with one pixel and no opacity, since it has to
  // run to report its height.
  const style = {
    height: isShown ? height : 1,
    opacity: isShown ? 1 : 0,
    flexGrow: 0,
    flexBasis: 'auto',
    // The page has its own margins.
    marginHorizontal: -AppSizes.paddingSml,
  } as const;
  // Language and theme are part of the address, so a render after a change of either one loads the
  // page anew.
  const uri = `${WebLinks.HooksExplainerURL}/${Localize.getCurrentLocale()}?theme=${StyleService.getCurrentTheme()}`;
  return (
    <WebViewBrowser
      containerStyle={style}
      errorMessage={Localize.t('events.unableToLoadExplainer')}
      onError={props.onError}
      onMessage={({ nativeEvent }) => answer(nativeEvent.data)}
      ref={page}
      source={{ uri }}
      style={{ backgroundColor: StyleService.value('$background') }}
      userAgent="Kelvo"
    />
  );
}

/**
 * Facts are collected when the page asks, so the network and the node are the current ones.
 * `JSON.stringify` leaves out undefined fields, for example the payload's ID if there is no
 * payload.
 */
function factsOf({ account, payload, transaction, origin }: HooksExplainerProps) {
  return {
    network: NetworkService.getNetwork().key,
    node: NetworkService.connection?.getState().server,
    style: StyleService.getCurrentTheme(),
    payload_uuid: payload?.getPayloadUUID(),
    tx_hash: transaction?.hash,
    tx_data: transaction?.JsonRaw,
    tx_metadata: transaction?.MetaData,
    account: account.address,
    origin,
  };
}

/**
 * The fields of a message have unknown types, so each command checks those it uses.
 */
const commands: Record<string, (message: Record<string, unknown>, props: HooksExplainerProps) => void> = {
  share({ data }) {
    // An error here means that people have closed the share sheet.
    if (typeof data === 'string' && data) Share.share({ message: readableText(data) }).catch(() => {});
  },

  browser({ url }) {
    // Values that aren't valid addresses are ignored without a message.
    if (StringTypeCheck.isValidURL(url)) void openAddress(url);
  },

  async tx({ hash }, { transaction, account }) {
    if (!account) return;
    const network = NetworkService.getNetwork();
    // A hash from the page takes precedence, so that it can open other transactions than the one
    // it explains. Without one, the explained transaction opens.
    await Navigator.showModal(AppScreens.Modal.TransactionLoader, {
      hash: typeof hash === 'string' ? hash : (transaction?.hash ?? ''),
      account,
      network,
    });
  },
};
