/**
 * The screen of an account wizard. It shows a title and, below it, one step at a time.
 */
import { type ComponentType, useEffect } from 'react';
import { Keyboard, SafeAreaView } from 'react-native';
import { AppStyles } from '#/app/theme';
import { Localize, type TranslationKey } from '#/base/localize';
import { CurrentStep } from '#/screens/components/current-step';
import { useObserved } from '#/screens/components/observed';
import { Header } from '#/ui/kit';
import { StepsContext } from './steps-context';
import type { Wizard } from './wizard';

export interface StepEntry {
  Step: ComponentType;
  /** A step without a title has no header. */
  title?: TranslationKey;
  /** `true` when the header has a button that closes the wizard. */
  isExit?: boolean;
}

interface WizardScreenProps<Step extends string> {
  componentId: string;
  wizard: Wizard<Step>;
  table: Record<Step, StepEntry>;
}

export function WizardScreen<Step extends string>({ componentId, wizard, table }: WizardScreenProps<Step>) {
  useObserved(wizard);
  useEffect(() => () => wizard.close(), [wizard]);

  const { Step, title, isExit } = table[wizard.currentStep];
  return (
    <SafeAreaView
      onResponderRelease={() => Keyboard.dismiss()}
      onStartShouldSetResponder={() => true}
      style={AppStyles.container}
    >
      {title && (
        <Header
          centerComponent={{ text: Localize.t(title) }}
          leftComponent={isExit ? { icon: 'IconChevronLeft', onPress: wizard.leave } : undefined}
        />
      )}
      <StepsContext value={{ ...wizard.steps, componentId }}>
        <CurrentStep current={wizard.currentStep}>
          <Step key={wizard.currentStep} />
        </CurrentStep>
      </StepsContext>
    </SafeAreaView>
  );
}
