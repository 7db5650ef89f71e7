/**
 * Shows an NFT or a URI token with its picture, name and id.
 */
import { type StyleProp, Text, View, type ViewStyle } from 'react-native';
import { AppFonts, AppStyles, StyleService } from '#/app/theme';
import { Localize } from '#/base/localize';
import { Truncate } from '#/base/strings';
import { URIToken } from '#/ledger/model/objects/uri-token';
import { BackendService } from '#/services/backend-service';
import { Avatar, InfoMessage, ListRow, TextPlaceholder } from '#/ui/kit';
import { useAnswer } from './use-answer';
import { useLedgerEntry } from './use-ledger-entry';

interface ElementProps {
  /** Shortens the id to one line. */
  truncate?: boolean;
  containerStyle?: StyleProp<ViewStyle>;
}

interface NFTokenElementProps extends ElementProps {
  /** The account for which the backend is asked about the token. */
  account: string;
  nfTokenId?: string;
}

interface URITokenElementProps extends ElementProps {
  /** If it is missing, the token is loaded from the ledger. */
  object?: URIToken;
  uriTokenId?: string;
  /** Shows a warning if the issuer can burn the token. */
  showBurnableStatus?: boolean;
}

interface Details {
  name?: string;
  image?: string;
}

const BURNABLE = 1;

export function NFTokenElement({ account, nfTokenId, ...element }: NFTokenElementProps) {
  return <Element {...element} details={useDetails(account, nfTokenId)} id={nfTokenId ?? 'No NFTokenID'} />;
}

export function URITokenElement({ object, uriTokenId, showBurnableStatus, ...element }: URITokenElementProps) {
  const { state, entry } = useLedgerEntry('URIToken', object ? undefined : uriTokenId);
  const token = object ?? (entry && new URIToken(entry));
  const id = token?.URITokenID ?? uriTokenId;
  const details = useDetails(token?.Owner, id);
  const isBurnable = Number(token?._object.Flags) & BURNABLE;
  return (
    <View style={AppStyles.gapExtraSml}>
      <Element {...element} details={state === 'loading' ? undefined : details} id={id ?? 'No URIToken ID'} />
      {showBurnableStatus && isBurnable ? (
        <InfoMessage label={Localize.t('payload.theIssuerCanBurnThisToken')} type="warning" />
      ) : null}
    </View>
  );
}

/** Returns `undefined` while the details load, and an empty object if the backend doesn't know the token. */
function useDetails(account: string | undefined, id: string | undefined): Details | undefined {
  const { state, answer } = useAnswer(`${account} ${id}`, async () => {
    if (!account || !id) return undefined;
    const { tokenData } = await BackendService.getNFTDetails(account, [id]);
    return tokenData[id];
  });
  return state === 'loading' ? undefined : (answer ?? {});
}

function Element({ id, details, truncate = true, containerStyle }: ElementProps & { id: string; details?: Details }) {
  const name = details?.name ?? `[${Localize.t('global.noNameFound')}]`;
  const source = details?.image ? { uri: details.image } : StyleService.getImage('ImageBlankNFT');
  return (
    <ListRow
      picture={<Avatar border isLoading={!details} size={35} source={source} />}
      style={containerStyle}
      subtitle={
        <Text numberOfLines={truncate ? 1 : 3} style={styles.id}>
          {truncate ? Truncate(id, 32) : id}
        </Text>
      }
      title={
        <TextPlaceholder isLoading={!details} length={11} numberOfLines={1} style={styles.name}>
          {name}
        </TextPlaceholder>
      }
    />
  );
}

const { base, subtext, small } = AppFonts;

const styles = StyleService.create({
  name: { fontFamily: base.familyMono, fontSize: subtext.size, color: '$textPrimary' },
  id: { flexShrink: 1, fontFamily: base.familyMonoBold, fontSize: small.size, color: '$silver' },
});
