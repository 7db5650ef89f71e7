/**
 * Shows a help text on its own page.
 */
import { Component } from 'react';
import { Text } from 'react-native';
import { AppStyles } from '#/app/theme';
import { AppScreens } from '#/base/constants';
import { ExplanationPage } from '#/screens/overlays/explanation-page';

interface HelpModalProps {
  title: string;
  content: string;
}

/**
 * Passes its own screen name as the page's id, so that closing the page dismisses this modal. The
 * text is shown as one paragraph and scrolls if it is long.
 */
export class HelpModal extends Component<HelpModalProps> {
  static screenName = AppScreens.Modal.Help;

  override render() {
    const { title, content } = this.props;
    return (
      <ExplanationPage id={HelpModal.screenName} picture="IconHelpCircle" title={title}>
        <Text style={AppStyles.p}>{content}</Text>
      </ExplanationPage>
    );
  }
}
