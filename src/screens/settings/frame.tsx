/**
 * The frame of a settings screen whose content scrolls itself, such as a list or a web page.
 */
import type { ReactNode } from 'react';
import { SafeAreaView } from 'react-native';
import { Navigator } from '#/app/navigation/navigator';
import { BackgroundShapes, Header, type HeaderProps } from '#/ui/kit';
import { styles } from './styles';

export interface FrameProps {
  title: string;
  /** The button at the end of the header. */
  action?: HeaderProps['rightComponent'];
  /** `true` hides the back button, so that people can only leave with a button in the content. */
  isModal?: boolean;
  /** `true` if there is nothing to show yet. The page then has a background with soft shapes. */
  isEmpty?: boolean;
  testID: string;
  children: ReactNode;
}

const back = { icon: 'IconChevronLeft', onPress: () => Navigator.pop() } as const;

export function Frame({ title, action, isModal, isEmpty, testID, children }: FrameProps) {
  const Ground = isEmpty ? BackgroundShapes : SafeAreaView;
  return (
    <Ground style={isEmpty ? undefined : styles.container} testID={testID}>
      <Header
        backgroundColor={isEmpty ? 'transparent' : undefined}
        centerComponent={{ text: title }}
        leftComponent={isModal ? undefined : back}
        rightComponent={action}
      />
      {children}
    </Ground>
  );
}
