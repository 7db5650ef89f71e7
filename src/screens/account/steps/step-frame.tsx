/**
 * The layout of all wizard steps: a question, the controls that answer it, and the buttons. The phone's back key does
 * the same as the back button.
 */
import { type ReactNode, useContext } from 'react';
import { Text, View } from 'react-native';
import { AppStyles } from '#/app/theme';
import { useBackKey } from '#/platform/back-key';
import { Button, ButtonPair, type ButtonProps, Footer, KeyboardAwareScrollView } from '#/ui/kit';
import { StepsContext } from './steps-context';
import { styles } from './styles';

interface StepFrameProps {
  /** The name of the step in its test id, such as "label". */
  name: string;
  question?: string;
  explanation?: string;
  children?: ReactNode;
  next: ButtonProps;
  /** Changes the back button: it can ask first, or have another label. `false` removes the button. */
  back?: ButtonProps | false;
  /** `true` when the content fills the page, so that there is nothing to scroll. */
  isFixed?: boolean;
}

export function StepFrame({ name, question, explanation, children, next, back = {}, isFixed }: StepFrameProps) {
  const { wizard, componentId, goBack } = useContext(StepsContext);
  const { onPress: onBack = goBack } = back || {};
  useBackKey(componentId, onBack);

  const content = (
    <>
      {question || explanation ? (
        <View style={styles.question}>
          {question ? (
            <Text accessibilityRole="header" style={[AppStyles.pbold, AppStyles.textCenterAligned]}>
              {question}
            </Text>
          ) : null}
          {explanation ? <Text style={[AppStyles.p, styles.explanation]}>{explanation}</Text> : null}
        </View>
      ) : null}
      {children}
    </>
  );
  return (
    <View style={styles.page} testID={`account-${wizard}-${name}-view`}>
      {isFixed ? (
        <View style={[styles.body, styles.bodyFixed]}>{content}</View>
      ) : (
        <KeyboardAwareScrollView contentContainerStyle={styles.body} style={styles.page}>
          {content}
        </KeyboardAwareScrollView>
      )}
      <Footer safeArea>
        {back ? (
          <ButtonPair
            back={{ testID: 'back-button', ...back, onPress: onBack }}
            next={{ testID: 'next-button', ...next }}
          />
        ) : (
          <Button testID="next-button" {...next} />
        )}
      </Footer>
    </View>
  );
}
