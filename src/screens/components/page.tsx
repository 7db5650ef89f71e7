/**
 * A screen with a title, a back button and content that scrolls.
 */
import type { ReactNode } from 'react';
import { AppSizes, StyleService } from '#/app/theme';
import { Footer, KeyboardAwareScrollView, type KeyboardAwareScrollViewProps } from '#/ui/kit';
import { Frame, type FrameProps } from './frame';

export interface PageProps
  extends Pick<FrameProps, 'title' | 'action' | 'testID' | 'children'>,
    Pick<KeyboardAwareScrollViewProps, 'calculateExtraOffset'> {
  /** Usually the main button. It stays visible below the content. */
  footer?: ReactNode;
}

export function Page({ calculateExtraOffset, footer, children, ...frame }: PageProps) {
  return (
    <Frame {...frame}>
      <KeyboardAwareScrollView calculateExtraOffset={calculateExtraOffset} contentContainerStyle={styles.content}>
        {children}
      </KeyboardAwareScrollView>
      {footer ? <Footer safeArea>{footer}</Footer> : null}
    </Frame>
  );
}

const styles = StyleService.create({
  content: { paddingHorizontal: AppSizes.paddingSml, paddingVertical: AppSizes.paddingExtraSml },
});
