/**
 * A screen with a back button, a title and content that scrolls.
 */
import type { ReactNode } from 'react';
import { SafeAreaView } from 'react-native';
import { Navigator } from '#/app/navigation/navigator';
import { AppSizes, StyleService } from '#/app/theme';
import { Footer, Header, type HeaderProps, KeyboardAwareScrollView, type KeyboardAwareScrollViewProps } from '#/ui/kit';

export interface PageProps extends Pick<KeyboardAwareScrollViewProps, 'calculateExtraOffset'> {
  title: string;
  /** Shown at the end of the header. */
  action?: HeaderProps['rightComponent'];
  /** Usually the main button. It stays visible below the content. */
  footer?: ReactNode;
  testID?: string;
  children?: ReactNode;
}

export function Page({ title, action, footer, testID, children, ...content }: PageProps) {
  return (
    <SafeAreaView style={styles.page} testID={testID}>
      <Header
        centerComponent={{ text: title }}
        leftComponent={{ icon: 'IconChevronLeft', onPress: () => Navigator.pop() }}
        rightComponent={action}
      />
      <KeyboardAwareScrollView {...content} contentContainerStyle={styles.content}>
        {children}
      </KeyboardAwareScrollView>
      {footer ? <Footer safeArea>{footer}</Footer> : null}
    </SafeAreaView>
  );
}

const styles = StyleService.create({
  page: { flex: 1, backgroundColor: '$background' },
  content: { paddingHorizontal: AppSizes.paddingSml, paddingVertical: AppSizes.paddingExtraSml },
});
