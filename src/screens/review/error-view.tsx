/**
 * Shows why a request can't be reviewed. Its only button closes the review.
 */
import { SafeAreaView, Text, View } from 'react-native';
import { AppSizes, AppStyles, StyleService } from '#/app/theme';
import { Localize } from '#/base/localize';
import { useAnnouncement } from '#/screens/components/use-announcement';
import { Button, Footer, Icon, InfoMessage } from '#/ui/kit';

/**
 * Both props are optional, so the view can be shown even if nothing is known about the error.
 */
interface ErrorViewProps {
  errorMessage?: string;
  /**
   * The view doesn't navigate itself. It hands this callback to the button, so the caller has to
   * close the review.
   */
  onBackPress?: () => void;
}

export function ErrorView({ errorMessage, onBackPress }: ErrorViewProps) {
  // `||` and not `??`, so that an empty message also falls back to the general text and the box
  // never stays blank.
  const reason = errorMessage || Localize.t('payload.unexpectedPayloadErrorOccurred');
  // Joins the title and the reason, so that people who can't see the screen learn both at once.
  useAnnouncement(`${Localize.t('global.error')} ${reason}`);
  return (
    <View style={styles.page} testID="review-error-view">
      <SafeAreaView style={styles.ground}>
        <View style={styles.content}>
          <Icon name="IconInfo" size={70} style={AppStyles.imgColorRed} />
          <Text accessibilityRole="header" style={[AppStyles.h5, AppStyles.colorRed]}>
            {Localize.t('global.error')}
          </Text>
          <InfoMessage containerStyle={AppStyles.stretchSelf} label={reason} type="error" />
        </View>
        <Footer safeArea>
          <Button
            label={Localize.t('global.back')}
            onPress={onBackPress}
            style={AppStyles.stretchSelf}
            testID="back-button"
          />
        </Footer>
      </SafeAreaView>
    </View>
  );
}

/**
 * `content` takes all the height that the footer leaves, which centres the message and keeps the
 * button at the bottom.
 */
const styles = StyleService.create({
  page: { flex: 1, alignSelf: 'stretch', backgroundColor: '$background' },
  ground: { flex: 1, alignItems: 'center', backgroundColor: '$lightRed' },
  content: {
    flex: 1,
    alignSelf: 'stretch',
    alignItems: 'center',
    justifyContent: 'center',
    gap: 20,
    padding: AppSizes.paddingSml,
  },
});
