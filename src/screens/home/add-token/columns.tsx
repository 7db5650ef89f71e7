/**
 * Two lists side by side: the issuers, and the tokens of the chosen issuer.
 */
import type { ReactNode } from 'react';
import { ScrollView, Text, View } from 'react-native';
import { AppStyles, StyleService } from '#/app/theme';
import { Localize } from '#/base/localize';
import { NormalizeTokenName } from '#/ledger/model/monetary';
import { useAnnouncement } from '#/screens/components/use-announcement';
import type { CuratedParty, CuratedToken } from '#/services/backend-replies';
import { Avatar, Caption, ListRow } from '#/ui/kit';
import { usePicture } from '#/ui/kit/use-picture';
import { styles } from './styles';

interface ColumnsProps {
  parties: CuratedParty[];
  /**
   * Compared by identity with the entries of `parties`, so an equal copy would leave no row
   * marked. The same holds for `token` and the issuer's tokens.
   */
  party?: CuratedParty;
  token?: CuratedToken;
  onPartyPress: (party: CuratedParty) => void;
  onTokenPress: (token: CuratedToken) => void;
}

/**
 * A missing or empty name is returned as it is, so `NormalizeTokenName` gets only real text.
 */
const nameOf = ({ name }: CuratedToken) => name && NormalizeTokenName(name);

/**
 * Keeps no choice of its own. A press goes to the parent, which passes the new `party` and `token`
 * back in.
 */
export function Columns({ parties, party, token, onPartyPress, onTokenPress }: ColumnsProps) {
  // The token goes along with the text, because two issuers can have tokens of the same name, and
  // the text alone would then be equal for both.
  useAnnouncement(token && `${Localize.t('global.selected')}: ${nameOf(token)}`, token);
  return (
    <View style={styles.columns}>
      <Column title={Localize.t('global.exchanges')}>
        {parties.map((item) => (
          <Choice
            avatar={item.avatar}
            count={item.currencies.length}
            isChosen={item === party}
            key={item.id}
            name={item.name}
            onPress={() => onPartyPress(item)}
            testID={`counterParty-${item.name}`}
          />
        ))}
      </Column>
      <View style={styles.rule} />
      <Column title={Localize.t('global.assets')}>
        {party?.currencies.map((item) => (
          <Choice
            avatar={item.avatar}
            isChosen={item === token}
            key={item.id}
            name={nameOf(item)}
            onPress={() => onTokenPress(item)}
            testID={`currency-${item.issuer}.${item.currency}`}
          />
        ))}
      </Column>
    </View>
  );
}

/**
 * The default covers the tokens while no issuer is chosen, when `party?.currencies.map` gives
 * `undefined`. An issuer without tokens gives an empty list, and the same text appears.
 */
function Column({ title, children = [] }: { title: string; children?: ReactNode[] }) {
  return (
    <View style={styles.column}>
      <Caption label={`${title}:`} style={styles.title} />
      <ScrollView contentContainerStyle={styles.rows} showsVerticalScrollIndicator={false}>
        {children.length > 0 ? children : <Text style={AppStyles.subtext}>No Item to show</Text>}
      </ScrollView>
    </View>
  );
}

interface ChoiceProps {
  name?: string;
  avatar?: string;
  /** The number of tokens that an issuer has. */
  count?: number;
  isChosen: boolean;
  onPress: () => void;
  testID: string;
}

/**
 * Draws the rows of both columns. Only issuers pass a `count`, and a count of 0 is still shown as
 * "(0)", because the check is for `undefined`.
 */
function Choice({ name, avatar, count, isChosen, onPress, testID }: ChoiceProps) {
  // The hook stands before `&&` so that it runs on every render, as React requires. The other way
  // round, it would be skipped for rows without an avatar. The result also requires `avatar`, so
  // the picture never gets an empty `uri`.
  const hasPicture = usePicture(avatar) && avatar;
  // One style replaces the other: a chosen row gets the blue colour, but not the font family of
  // `name`. The count follows the title in this.
  const look = isChosen ? styles.chosen : styles.name;
  return (
    <ListRow
      isChosen={isChosen}
      onPress={onPress}
      picture={
        <Avatar size={30} source={hasPicture ? { uri: avatar } : StyleService.getImage('ImageUnknownTrustLine')} />
      }
      testID={testID}
      title={name}
      titleEnd={
        name && count !== undefined ? (
          <Text style={[AppStyles.subtext, AppStyles.bold, look]}>{`(${count})`}</Text>
        ) : null
      }
      titleStyle={look}
    />
  );
}
