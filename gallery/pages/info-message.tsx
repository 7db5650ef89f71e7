/*
 * Demonstrates InfoMessage in its kinds and variants, along with switches and a footer. The
 * messages are stateless and mostly drawn by mapping over one list of kinds; Switches alone holds
 * state.
 */
import { useState } from 'react';
import { Text, View } from 'react-native';
import { AppStyles } from '#/app/theme';
import { Button, Footer, InfoMessage, Switch } from '#/ui/kit';
import type { Examples } from '../show-examples';

/**
 * Each string is a value for the `type` prop and the React key too. Two examples map over the
 * list, so an addition shows up in both.
 */
const kinds = ['info', 'warning', 'error', 'success', 'neutral'] as const;

function Switches() {
  // One flag drives two switches in opposite directions. It starts true: the first is on, the
  // second off. Turning the second on calls setChecked(!true), which turns the first off. The two
  // disabled switches do not use it.
  const [checked, setChecked] = useState(true);
  return (
    <View style={AppStyles.gapSml}>
      <Switch checked={checked} onChange={setChecked} testID="switch" title="Haptic feedback" />
      <Switch checked={!checked} direction="right" onChange={(on) => setChecked(!on)} title="Hide balances" />
      <Switch checked isDisabled title="Fixed" />
      <Switch isDisabled title="Not available" />
    </View>
  );
}

/**
 * The shorthand `Switches` makes the component's name its caption. A message takes its text from
 * `label` or, as in the last framed example, its content from children.
 */
export const examples: Examples = {
  Kinds: () => (
    <View style={AppStyles.gapExtraSml}>
      {kinds.map((type) => (
        <InfoMessage key={type} label={`This is what ${type} looks like.`} type={type} />
      ))}
    </View>
  ),
  'With an icon': () => (
    <View style={AppStyles.gapExtraSml}>
      {kinds.map((type) => (
        <InfoMessage
          icon="IconInfo"
          key={type}
          label="The account has no funds yet. Send at least 1 XRP to this address to activate it."
          type={type}
        />
      ))}
    </View>
  ),
  'With a button': () => (
    <View style={AppStyles.gapExtraSml}>
      <InfoMessage
        actionButtonIcon="IconPlus"
        actionButtonLabel="Activate account"
        label="This account isn't activated."
        type="error"
      />
      <InfoMessage actionButtonLabel="Save" isActionButtonLoading label="Saving your changes" type="info" />
    </View>
  ),
  'Framed, flat and with a content of its own': () => (
    <View style={AppStyles.gapExtraSml}>
      <InfoMessage containerStyle={{ borderWidth: 1 }} label="A frame in the colour of the kind" type="warning" />
      <InfoMessage flat label="From edge to edge" type="neutral" />
      <InfoMessage type="info">
        <Text style={AppStyles.p}>Anything may stand here.</Text>
      </InfoMessage>
    </View>
  ),
  Switches,
  'A footer': () => (
    <View style={[AppStyles.headerBorder, { marginHorizontal: -20 }]}>
      <Footer safeArea>
        <Button label="Next" style={AppStyles.stretchSelf} />
      </Footer>
    </View>
  ),
};
