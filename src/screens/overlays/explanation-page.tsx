/**
 * A page that explains something. People can only read and close it.
 */
import type { ReactNode } from 'react';
import { SafeAreaView, ScrollView } from 'react-native';
import { Navigator } from '#/app/navigation/navigator';
import type { ScreenId } from '#/app/navigation/screens';
import { AppStyles, type ImageName, StyleService } from '#/app/theme';
import { Localize } from '#/base/localize';
import { useBackKey } from '#/platform/back-key';
import { Icon, SheetHeader } from '#/ui/kit';

interface ExplanationPageProps {
  /** The id of the modal that contains the page. */
  id: ScreenId;
  title: string;
  /** A large, pale picture behind the text. */
  picture?: ImageName;
  children: ReactNode;
}

/**
 * The close button and the back key share one `close`, so both ways out dismiss the same modal.
 */
export function ExplanationPage({ id, title, picture, children }: ExplanationPageProps) {
  const close = () => void Navigator.dismissModal(id);
  useBackKey(id, close);
  // The picture comes first and is positioned absolutely, so the header and the text are drawn
  // over it and take no account of its size. It is outside the scroll view and therefore stays in
  // place while a long text moves.
  return (
    <SafeAreaView style={styles.page} testID={id}>
      {picture ? <Icon name={picture} size={300} style={styles.picture} /> : null}
      <SheetHeader
        button={{ label: Localize.capitals(Localize.t('global.close')), onPress: close, testID: 'close-button' }}
        isWhole
        title={title}
      />
      <ScrollView bounces={false} contentContainerStyle={AppStyles.paddingVerticalSml}>
        {children}
      </ScrollView>
    </SafeAreaView>
  );
}

/**
 * The picture begins 30% down the page, and its tint comes from the theme.
 */
const styles = StyleService.create({
  page: { flex: 1, paddingHorizontal: 20, paddingTop: 20, backgroundColor: '$background' },
  picture: { position: 'absolute', alignSelf: 'center', top: '30%', tintColor: '$tint' },
});
