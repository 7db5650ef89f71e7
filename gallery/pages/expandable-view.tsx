/*
 * Shows ExpandableView open and closed around the same content.
 */
import { Text, View } from 'react-native';
import { AppStyles } from '#/app/theme';
import { ExpandableView, TouchableDebounce } from '#/ui/kit';
import type { Examples } from '../show-examples';

/**
 * Contains something pressable, so the view is seen with a touch target inside it.
 */
const Offer = () => (
  <View style={AppStyles.gapExtraSml}>
    <Text style={AppStyles.p}>An offer to buy a token for 25 XRP</Text>
    <TouchableDebounce onPress={() => {}}>
      <Text style={[AppStyles.p, AppStyles.link]}>Details</Text>
    </TouchableDebounce>
  </View>
);

export const examples: Examples = {
  // Starts open through `expanded`, with a long title that has no spaces to break at.
  Open: () => (
    <ExpandableView expanded title="000800006203F49C21D5D6E022CB16DE3538F248662FC73C">
      <Offer />
    </ExpandableView>
  ),
  // Leaves `expanded` out.
  Closed: () => (
    <ExpandableView title="Offer 2">
      <Offer />
    </ExpandableView>
  ),
};
