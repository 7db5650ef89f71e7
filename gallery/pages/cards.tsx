/*
 * Puts cards together with the parts that usually sit in and around them: buttons, addresses, form
 * fields, badges and messages. The first example repeats one card layout for each account name,
 * the second stacks fields into a form. Nothing here keeps state, so the amount and the fee are
 * fixed.
 */
import { Text, View } from 'react-native';
import { AppStyles } from '#/app/theme';
import {
  AddressText,
  Badge,
  Button,
  ButtonPair,
  Card,
  FormField,
  HorizontalLine,
  InfoMessage,
  TextInput,
} from '#/ui/kit';
import { address } from '../samples';
import type { Examples } from '../show-examples';

/**
 * A name is both heading and React key, so no two may be equal. The second is long because the
 * heading has numberOfLines={1}: what does not fit beside the Edit button is cut, not wrapped.
 */
const accounts = ['Everyday', 'Meine Ersparnisse für das Haus am See'];

/**
 * The card's onPress is an empty function, so it has a handler without an effect, while the Edit
 * button inside has none. In the form, the error text goes to FormField and not to the card it
 * wraps. The empty objects given to ButtonPair set no options for either button.
 */
export const examples: Examples = {
  'Accounts, each with a button': () => (
    <View style={AppStyles.gapExtraSml}>
      {accounts.map((name) => (
        <Card isPassedOver key={name} onPress={() => {}} testID="card">
          <View style={[AppStyles.row, AppStyles.centerAligned, AppStyles.gapExtraSml]}>
            <View style={AppStyles.flex1}>
              <Text numberOfLines={1} style={AppStyles.pbold}>
                {name}
              </Text>
              <Text style={[AppStyles.subtext, AppStyles.colorGrey]}>Full access</Text>
            </View>
            <Button icon="IconEdit" label="Edit" light roundedSmall />
          </View>
          <HorizontalLine height={1} style={AppStyles.paddingTopSml} />
          <View style={[AppStyles.row, AppStyles.centerAligned, AppStyles.gapSml, { paddingTop: 10 }]}>
            <Text style={[AppStyles.subtext, AppStyles.colorGrey]}>Address:</Text>
            <AddressText style={[AppStyles.flex1, AppStyles.textRightAligned]}>{address}</AddressText>
          </View>
        </Card>
      ))}
    </View>
  ),
  'A form': () => (
    <View>
      <FormField caption="From">
        <Card>
          <Text style={AppStyles.pbold}>Everyday</Text>
          <AddressText>{address}</AddressText>
        </Card>
      </FormField>
      <FormField action={<Button icon="IconArrowDown" iconSize={12} label="All" light roundedMini />} caption="Amount">
        <TextInput value="250" />
      </FormField>
      <FormField caption="Fee" error="The fee is higher than the amount.">
        <Card style={[AppStyles.row, AppStyles.centerAligned]}>
          <Text style={[AppStyles.subtext, AppStyles.monoBold, AppStyles.flex1]}>0.000012 XRP</Text>
          <Badge label="LOW" size="medium" type="success" />
        </Card>
      </FormField>
      <InfoMessage actionButtonLabel="More info" label="This account isn't activated yet." type="info" />
      <View style={{ height: 20 }} />
      <ButtonPair back={{}} next={{}} />
    </View>
  ),
};
