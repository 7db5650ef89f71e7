/*
 * Builds an events screen from the kit's header, search bar, segments and rows, and next to it the
 * state without events. Rows come from a fixed table grouped by day, and the day names become
 * captions. An entry with a value gets an amount at its end, one without gets a lock icon in its
 * second line.
 */
import { useState } from 'react';
import { View } from 'react-native';
import { AppStyles } from '#/app/theme';
import { AmountText, Caption, EmptyState, Header, Icon, ListRow, SearchBar, SegmentButtons } from '#/ui/kit';
import { Picture } from '../samples';
import type { Examples } from '../show-examples';

/**
 * Days and rows appear in the order written. Within a day `who` is the React key and must be
 * unique. Amounts are strings: as a number, 9999999999999999 would be rounded to
 * 10000000000000000. A leading minus marks money going out, and value and currency are left out
 * together.
 */
const days = {
  Today: [
    { who: 'Maya', what: 'Payment received', value: '250', currency: 'XRP', color: '#3f8ed0' },
    { who: 'Bakery on the corner', what: 'Payment sent', value: '-18.4', currency: 'USD', color: '#3fb5ab' },
    {
      who: 'The society for the care of very old trees',
      what: 'Payment sent',
      value: '-1234567.891',
      currency: 'EUR',
      color: '#5fa637',
    },
  ],
  Yesterday: [
    { who: 'Marrowby', what: 'Added a token (TrustLine)', color: '#d05a9a' },
    {
      who: 'rKx82mTnLq5cYzHn7bPf2gSs8eJu6q4LnPz',
      what: 'Payment received',
      value: '9999999999999999',
      currency: '5269766572436572746966696361746573000000',
      color: '#9a9f2d',
    },
  ],
};

const sections = ['All', 'Planned', 'Requests'].map((label) => ({ label, value: label }));

function Events() {
  // Marks the active segment and nothing else; the rows are drawn from `days` whichever one is
  // chosen.
  const [section, setSection] = useState('All');
  // '-18.4' starts with a minus, so amount and currency turn red. For '250' the style entry is
  // false, which React Native skips. The picture shows the first character of the name, 'M' for
  // Maya.
  return (
    <View>
      <Header
        containerStyle={{ marginHorizontal: -20 }}
        leftComponent={{ text: 'Events', textStyle: AppStyles.h3 }}
        placement="left"
        rightComponent={{ icon: 'IconFilter', iconStyle: AppStyles.imgColorBlue, onPress: () => {} }}
      />
      <SearchBar containerStyle={{ marginBottom: 15 }} placeholder="Search" />
      <SegmentButtons activeButton={section} buttons={sections} onItemPress={({ value }) => setSection(value)} />
      {Object.entries(days).map(([day, events]) => (
        <View key={day}>
          <Caption isSection label={day} />
          {events.map(({ who, what, value, currency, color }) => (
            <ListRow
              key={who}
              onPress={() => {}}
              picture={<Picture border color={color} letter={who.slice(0, 1)} />}
              subtitle={what}
              subtitleEnd={value ? undefined : <Icon name="IconLock" size={12} style={AppStyles.imgColorGrey} />}
              title={who}
            >
              {value ? (
                <AmountText
                  currency={currency}
                  currencyStyle={value.startsWith('-') ? AppStyles.colorRed : undefined}
                  style={[AppStyles.baseText, AppStyles.monoBold, value.startsWith('-') && AppStyles.colorRed]}
                  value={value}
                />
              ) : null}
            </ListRow>
          ))}
        </View>
      ))}
    </View>
  );
}

export const examples: Examples = {
  'An events list': Events,
  'Without events': () => (
    <EmptyState
      button={{ icon: 'IconPlus', label: 'Add account' }}
      image="ImageNoEvents"
      text="There are no events because you do not have an account."
    />
  ),
};
