/**
 * The sender, the recipient, and the account between them, if there is one.
 */
import { Fragment } from 'react';
import { View } from 'react-native';
import { Localize } from '#/base/localize';
import { AccountElement } from '#/screens/components/account-element/account-element';
import { tokensOf } from '#/screens/events/event-tokens';
import { TokensAvatar } from '#/screens/events/tokens-avatar';
import { Caption, Icon } from '#/ui/kit';
import { styles } from './styles';
import type { WidgetProps } from './widget-props';

/**
 * Draws up to three accounts from top to bottom with an arrow between neighbours. Parties without
 * an address are dropped first, so the arrows and the test for the first entry work on what is
 * really shown.
 */
export function ParticipantsWidget({ item, view, address: viewer, account }: WidgetProps) {
  const { start, through, end } = view.parties;
  const parties = [
    { label: Localize.t('global.from'), party: start },
    { label: Localize.t('events.through'), party: through },
    { label: Localize.t('global.to'), party: end },
  ].filter(({ party }) => party?.address);
  if (parties.length === 0) return null;

  // If the event has no tokens, this stays undefined, and so do the details made from it.
  const tokens = tokensOf(item);
  const tokenDetails = tokens && { ...tokens, icon: <TokensAvatar size={35} tokens={tokens} /> };
  return (
    <View testID="event-parties">
      {parties.map(({ label, party: { address = '', tag } = {} }, index) => {
        // The user's own account takes its name from `account` while that still exists, and gets
        // no menu. Its tag is hidden only where it is the sender.
        const isOwn = address === viewer;
        // Both tests are needed. If `start` is missing, the first entry is another party, and the
        // address test fails. If somebody pays themselves, both entries have the same address, and
        // only the label tells them apart.
        const isStart = label === parties[0]?.label && start?.address === address;
        return (
          <Fragment key={label}>
            {index > 0 ? <Icon name="IconArrowDown" size={22} style={styles.arrow} /> : null}
            <Caption label={label} />
            <AccountElement
              address={address}
              containerStyle={styles.party}
              info={isOwn && account ? { address, name: account.label } : undefined}
              isSender={isStart}
              tag={tag}
              // In an exchange with oneself, only the receiving side shows the tokens.
              tokenDetails={isStart && end?.address === address ? undefined : tokenDetails}
              visibleElements={{ avatar: true, tag: !(isStart && isOwn), menu: !isOwn }}
            />
          </Fragment>
        );
      })}
    </View>
  );
}
