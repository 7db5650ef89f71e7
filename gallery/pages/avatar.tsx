/*
 * Demonstrates Avatar in captioned examples, from plain sizes to badges and a loading state. The
 * examples are stateless apart from Loading, which keeps its own flag and lets a button flip it.
 */
import { useState } from 'react';
import { View } from 'react-native';
import { AppStyles, Images, StyleService } from '#/app/theme';
import { Avatar, Badge, BadgeType, Button, HeartBeatAnimation } from '#/ui/kit';
import type { Examples } from '../show-examples';

/**
 * Without `as const` the literal 'wrap' would widen to string, which the flexWrap style type does
 * not accept.
 */
const row = [AppStyles.row, AppStyles.centerAligned, AppStyles.gapSml, { flexWrap: 'wrap' as const }];

function Loading() {
  // Starts true, so the waiting state is seen first. A press on "Arrive" sets it to false and the
  // button then reads "Load again".
  const [isLoading, setIsLoading] = useState(true);
  return (
    <View style={row}>
      <Avatar isLoading={isLoading} source={StyleService.getImage('ImageUnknownTrustLine')} />
      <Button label={isLoading ? 'Arrive' : 'Load again'} light onPress={() => setIsLoading(!isLoading)} roundedSmall />
    </View>
  );
}

export const examples: Examples = {
  // The number serves as size and as React key, so the sizes must differ.
  Sizes: () => (
    <View style={row}>
      {[25, 35, 40, 60].map((size) => (
        <Avatar key={size} size={size} source={StyleService.getImage('ImageUnknownTrustLine')} />
      ))}
      <Avatar border size={35} source={StyleService.getImage('ImageUnknownAMM')} />
      <Avatar imageScale={0.6} source={Images.IconKey} />
    </View>
  ),
  'With a badge': () => (
    <View style={row}>
      <Avatar badge="IconCheckKelvo" source={StyleService.getImage('ImageUnknownTrustLine')} />
      <Avatar badge="IconX" badgeColor="#b34040" size={60} source={StyleService.getImage('ImageUnknownNFT')} />
      <Avatar
        badge={() => <Badge label="LP" type={BadgeType.Planned} />}
        source={StyleService.getImage('ImageUnknownAMM')}
      />
    </View>
  ),
  'Its picture is on the way': Loading,
  'A Kiplet that loads': () => (
    <View style={AppStyles.leftAligned}>
      <HeartBeatAnimation animated>
        <Avatar border size={80} source={Images.IconKiplet} />
      </HeartBeatAnimation>
    </View>
  ),
};
