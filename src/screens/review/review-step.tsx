/**
 * The step in which people read the request, fill it in and accept it.
 */
import { useState } from 'react';
import { SafeAreaView, View } from 'react-native';
import { AppSizes, AppStyles, StyleService } from '#/app/theme';
import { Localize } from '#/base/localize';
import { NetworkService } from '#/ledger/network/network-service';
import { AccountPicker } from '#/screens/components/account-picker/account-picker';
import { StillForm } from '#/screens/components/standstill';
import { CoreRepository } from '#/storage/repositories';
import { BackgroundShapes, FormField, KeyboardAwareScrollView, SwipeButton } from '#/ui/kit';
import { CloseFields } from '#/ui/kit/form-field/close-fields';
import { OnTint } from '#/ui/kit/on-tint';
import { AppInfo } from './app-info';
import { useReview } from './review-context';
import { ReviewHeader } from './review-header';
import { ActivationNotice, SignForAccount, signerLabel } from './signer-elements';
import { ReviewTemplates } from './templates';

/**
 * Who is paid, what it costs and the slide belong on one screen. A request that is too long for it becomes tighter,
 * step by step. It never becomes wider again, because that would move what people read.
 */
const Tightness = { none: 0, smallRequester: 1, closeFields: 2, closestFields: 3 };

/** Hardly any request fits on such a screen beside a large requester. */
const isLow = AppSizes.screen.height < 800;

export function ReviewStep() {
  const { session } = useReview();
  // `false` while people move the slide sideways, because the page must not scroll then.
  const [canScroll, setCanScroll] = useState(true);
  const [tightness, setTightness] = useState<number>(isLow ? Tightness.smallRequester : Tightness.none);
  const isClose = tightness >= Tightness.closeFields;
  const closeness = tightness >= Tightness.closestFields ? 'closest' : isClose ? 'close' : undefined;
  // `true` while people read a long instruction. It may be longer than the screen, and must not move.
  const [isReading, setIsReading] = useState(false);
  const tighten = () => setTightness(Math.min(tightness + 1, Tightness.closestFields));
  const { draft, payload, standstill, setReady, setServiceFee, preferSource, redraw } = session;
  if (!draft) return null;
  const { transaction, source, accounts } = draft;
  const template = { source, transaction, payload, setReady, setServiceFee, preferSource, forceRender: redraw };
  return (
    <BackgroundShapes>
      <SafeAreaView style={styles.page} testID="review-transaction-modal">
        <ReviewHeader />
        <KeyboardAwareScrollView
          contentContainerStyle={styles.content}
          onOverflow={isReading ? undefined : tighten}
          scrollEnabled={canScroll}
          style={AppStyles.stretchSelf}
        >
          <StillForm standstill={standstill} style={styles.form}>
            <AppInfo
              isSmall={tightness >= Tightness.smallRequester}
              onToggle={setIsReading}
              payload={payload}
              source={source}
              transaction={transaction}
            />
            <OnTint value={false}>
              <CloseFields value={closeness}>
                <View style={[styles.card, isClose && styles.cardClose]}>
                  <FormField caption={signerLabel(payload)}>
                    <AccountPicker accounts={accounts} onSelect={session.setSource} selectedItem={source} />
                  </FormField>
                  <ActivationNotice payload={payload} source={source} transaction={transaction} />
                  <SignForAccount source={source} transaction={transaction} />
                  <ReviewTemplates {...template} />
                  <View style={styles.slide}>
                    <SwipeButton
                      accessibilityLabel={Localize.t('global.accept')}
                      color={CoreRepository.isDeveloperModeEnabled() ? NetworkService.getNetwork().color : undefined}
                      isDisabled={!session.isReady}
                      isLoading={standstill.isOn}
                      label={Localize.t('global.slideToAccept')}
                      onPanResponderGrant={() => setCanScroll(false)}
                      onPanResponderRelease={() => setCanScroll(true)}
                      onSwipeSuccess={session.accept}
                      shouldResetAfterSuccess
                      testID="accept-button"
                    />
                  </View>
                </View>
              </CloseFields>
            </OnTint>
          </StillForm>
        </KeyboardAwareScrollView>
      </SafeAreaView>
    </BackgroundShapes>
  );
}

const styles = StyleService.create({
  page: { flex: 1, alignSelf: 'stretch' },
  content: { flexGrow: 1 },
  form: { flexGrow: 1 },
  card: {
    flexGrow: 1,
    padding: AppSizes.paddingSml,
    backgroundColor: '$background',
    borderColor: '$tint',
    borderWidth: 1,
    borderBottomWidth: 0,
    borderTopLeftRadius: 30,
    borderTopRightRadius: 30,
    shadowColor: '$grey',
    shadowOffset: { width: 0, height: 0 },
    shadowOpacity: 0.2,
    shadowRadius: 6,
  },
  cardClose: { paddingTop: 10 },
  /** Together with the margin of the field above, this is the usual distance. */
  slide: { marginTop: 'auto', paddingTop: 5 },
});
