/**
 * A screen of settings whose content scrolls by itself, such as a list or a web page.
 */
import type { ReactNode } from 'react';
import { SafeAreaView } from 'react-native';
import { Navigator } from '#/app/navigation/navigator';
import { BackgroundShapes, Header, type HeaderProps } from '#/ui/kit';
import { styles } from './styles';

export interface FrameProps {
  title: string;
  /** At the end of the header. */
  action?: HeaderProps['rightComponent'];
  /** There is no way back but the one that the content offers. */
  isModal?: boolean;
  /** Soft shapes fill a page that has nothing to show yet. */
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
