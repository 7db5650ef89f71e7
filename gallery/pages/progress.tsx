/*
 * Demonstrates ways to show progress and to page through or shorten content. Steps is driven by
 * state, Progress by a method call on a ref, and the remaining examples are static.
 */
import { useRef, useState } from 'react';
import { Text, View } from 'react-native';
import { AppSizes, AppStyles } from '#/app/theme';
import { Button, HorizontalLine, NumberSteps, ProgressBar, ReadMore, Slide, Slider } from '#/ui/kit';
import type { Examples } from '../show-examples';

function Steps() {
  // Counts from 0: with ten steps the last is 9, where Next is disabled, so six presses lead there
  // from 3. NumberSteps can change it too, through onStepChange.
  const [step, setStep] = useState(3);
  return (
    <View style={AppStyles.gapSml}>
      <NumberSteps currentStep={step} length={10} onStepChange={setStep} />
      <NumberSteps length={3} />
      <Button isDisabled={step === 9} label="Next" light onPress={() => setStep(step + 1)} roundedSmall />
    </View>
  );
}

function Progress() {
  // Filling is a command with a duration, 3000 milliseconds, so it goes through the ref and needs
  // no render of this component.
  const bar = useRef<ProgressBar>(null);
  return (
    <View style={AppStyles.gapSml}>
      <ProgressBar initialProgress={0.4} ref={bar} width={AppSizes.screen.width - 40} />
      <Button label="Fill in 3 seconds" light onPress={() => bar.current?.fill(3000)} roundedSmall />
    </View>
  );
}

/**
 * The trailing space keeps the sentences apart when repeat(4) joins them.
 */
const sentence = 'The quick brown fox jumps over the lazy dog, and then takes a long rest in the shade. ';

export const examples: Examples = {
  Steps,
  Progress,
  Lines: () => (
    <View style={AppStyles.gapSml}>
      <HorizontalLine />
      <HorizontalLine color="#F8BF4C" height={4} width="50%" />
    </View>
  ),
  'A long text': () => (
    <ReadMore numberOfLines={3} textStyle={AppStyles.p}>
      {sentence.repeat(4)}
    </ReadMore>
  ),
  'A text that fits': () => (
    <ReadMore numberOfLines={3} textStyle={AppStyles.p}>
      {sentence}
    </ReadMore>
  ),
  // The titles are the keys of the slides and must differ.
  Slider: () => (
    <View style={{ height: 220, marginHorizontal: -20 }}>
      <Slider>
        {['First', 'Second', 'Third'].map((title) => (
          <Slide key={title}>
            <Text style={[AppStyles.h3, AppStyles.textCenterAligned, AppStyles.padding]}>{title}</Text>
          </Slide>
        ))}
      </Slider>
    </View>
  ),
};
