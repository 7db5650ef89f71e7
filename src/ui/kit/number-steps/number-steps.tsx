/**
 * Numbered boxes that mark the current step of a long flow. People can press an earlier box to go back to its step.
 */
import { Fragment } from 'react';
import { LayoutAnimation, View } from 'react-native';
import { AppColors, AppSizes } from '#/app/theme';
import { HorizontalLine } from '#/ui/kit/horizontal-line/horizontal-line';
import { NumberBox } from './number-box';
import { stepsInWindow } from './steps-window';
import { activeEdge, lineWidth, styles } from './styles';

export interface NumberStepsProps {
  length: number;
  /** Counted from 0. */
  currentStep?: number;
  /**
   * Gets the pressed step, counted from 0. The row itself moves on only when the owner passes a
   * new `currentStep`.
   */
  onStepChange?: (step: number) => void;
}

/**
 * Each step is counted with the wider active box and its line. At about 10% and 6% of the screen
 * width, a step takes 16%, so six fit.
 */
const room = Math.floor(AppSizes.screen.width / (lineWidth + activeEdge));

export function NumberSteps({ length, currentStep = 0, onStepChange }: NumberStepsProps) {
  const press = (step: number) => {
    // Later steps can't be reached from here. A press on the current step is still reported.
    if (step > currentStep) return;
    // Must come before the owner changes the step, because it animates the next change of the
    // layout.
    LayoutAnimation.easeInEaseOut();
    onStepChange?.(step);
  };
  return (
    <View style={styles.row}>
      {stepsInWindow(length, currentStep, room).map((step) => (
        <Fragment key={step}>
          <NumberBox active={step === currentStep} index={step} onPress={press} past={step < currentStep} />
          <HorizontalLine
            color={step === length - 1 ? AppColors.transparent : AppColors.silver}
            height={4}
            width={lineWidth}
          />
        </Fragment>
      ))}
    </View>
  );
}
