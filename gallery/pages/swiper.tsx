/*
 * Shows a swiper with three cards and prints the name of the card that it last reported through
 * `onChange`.
 */
import { useState } from 'react';
import { Text, View } from 'react-native';
import { AppStyles } from '#/app/theme';
import { Swiper } from '#/ui/kit';
import type { Examples } from '../show-examples';

const cards = ['Savings', 'Daily', 'Holiday'];

/**
 * The negative margin cancels the padding that `showExamples` puts around the page, so the cards
 * reach its edges. The text below adds padding again to line up with other examples.
 */
function Cards() {
  // Names the first card before any change is reported.
  const [card, setCard] = useState(cards[0]);
  return (
    <View style={[AppStyles.gapExtraSml, { marginHorizontal: -AppStyles.paddingSml.paddingHorizontal }]}>
      <Swiper
        items={cards}
        onChange={setCard}
        renderItem={(name) => (
          <View style={[AppStyles.buttonBlue, AppStyles.borderRadius, AppStyles.padding, { marginHorizontal: 5 }]}>
            <Text style={[AppStyles.h5, AppStyles.colorWhite]}>{name}</Text>
          </View>
        )}
      />
      <Text style={[AppStyles.subtext, AppStyles.paddingHorizontalSml]} testID="report">
        {card}
      </Text>
    </View>
  );
}

export const examples: Examples = { 'Three cards': Cards };
