/**
 * A screen with a title and a back button. Its content scrolls itself, as a list or a web page does. For all other
 * content, there is `Page`.
 */
import type { ReactNode } from 'react';
import { SafeAreaView } from 'react-native';
import { Navigator } from '#/app/navigation/navigator';
import { StyleService } from '#/app/theme';
import { BackgroundShapes, Header, type HeaderProps } from '#/ui/kit';

export interface FrameProps {
  title: string;
  /** Shown at the end of the header. */
  action?: HeaderProps['rightComponent'];
  /** `true` hides the back button, so that people can only leave with a button in the content. */
  isModal?: boolean;
  /** `true` for a screen with little to show. Its background has soft shapes. */
  hasShapes?: boolean;
  testID?: string;
  children?: ReactNode;
}

const back = { icon: 'IconChevronLeft', onPress: () => Navigator.pop() } as const;

export function Frame({ title, action, isModal, hasShapes, testID, children }: FrameProps) {
  const Ground = hasShapes ? BackgroundShapes : SafeAreaView;
  return (
    <Ground style={hasShapes ? undefined : styles.page} testID={testID}>
      <Header
        backgroundColor={hasShapes ? 'transparent' : undefined}
        centerComponent={{ text: title }}
        leftComponent={isModal ? undefined : back}
        rightComponent={action}
      />
      {children}
    </Ground>
  );
}

const styles = StyleService.create({
  page: { flex: 1, backgroundColor: '$background' },
});
