/**
 * Shows the result of a transaction. Each kind of result gives the whole screen another colour.
 */
import { type ReactNode, useEffect, useRef } from 'react';
import { SafeAreaView, ScrollView, Text, View } from 'react-native';
import { AppSizes, AppStyles, StyleService } from '#/app/theme';
import { Localize, type TranslationKey } from '#/base/localize';
import { beginStep } from '#/platform/navigation/elements';
import { useAnnouncement } from '#/screens/components/use-announcement';
import { Button, Footer, Icon } from '#/ui/kit';
import { OutcomeDetails, type OutcomeDetailsProps, wordsOf } from './outcome-details';

export type OutcomeKind = 'signed' | 'succeeded' | 'failed' | 'unconfirmed';

interface OutcomeViewProps {
  kind: OutcomeKind;
  /** These two replace the usual heading and the line below it. */
  title?: string;
  subtitle?: string;
  /** Shown at the top of the card. */
  details?: OutcomeDetailsProps;
  /** Gives a success a green background. On the usual one, nobody would see the card. */
  isTinted?: boolean;
  /** The label of the only button. */
  label: string;
  onPress: () => void;
  /** Shown in the card. A success without a card has a check mark. */
  children?: ReactNode;
}

interface Look {
  color: 'Blue' | 'Green' | 'Red' | 'Orange';
  title: TranslationKey;
  subtitle?: TranslationKey;
}

const looks: Record<OutcomeKind, Look> = {
  signed: { color: 'Blue', title: 'send.signed', subtitle: 'send.transactionSignedSuccessfully' },
  succeeded: { color: 'Green', title: 'send.transactionSubmittedSuccessfully' },
  failed: { color: 'Red', title: 'send.submitFailed', subtitle: 'send.somethingWentWrong' },
  unconfirmed: { color: 'Orange', title: 'send.verificationFailed', subtitle: 'send.couldNotVerifyTransaction' },
};

export function OutcomeView({ kind, title, subtitle, details, isTinted, label, onPress, children }: OutcomeViewProps) {
  const look = looks[kind];
  const ink = AppStyles[`color${look.color}`];
  const heading = title ?? Localize.t(look.title);
  const secondLine = subtitle ?? (look.subtitle && Localize.t(look.subtitle));
  const page = useRef<View>(null);
  // The heading gets the focus, so screen readers read it without an announcement.
  // biome-ignore lint/correctness/useExhaustiveDependencies: a late result replaces the heading.
  useEffect(() => beginStep(page.current), [kind]);
  useAnnouncement([secondLine, ...(details ? wordsOf(details) : [])].filter(Boolean).join(' '));
  return (
    <View ref={page} style={styles.page} testID={`outcome-${kind}`}>
      <SafeAreaView style={[styles.ground, styles[kind], isTinted && kind === 'succeeded' && styles.tinted]}>
        <View style={styles.heading}>
          <Text accessibilityRole="header" style={[AppStyles.h3, AppStyles.textCenterAligned, ink]}>
            {heading}
          </Text>
          {secondLine ? <Text style={[AppStyles.p, AppStyles.textCenterAligned, ink]}>{secondLine}</Text> : null}
        </View>
        {details || children ? (
          <ScrollView contentContainerStyle={[AppStyles.listContent, styles.content]} style={AppStyles.stretchSelf}>
            <View style={styles.card}>
              {details ? <OutcomeDetails {...details} /> : null}
              {children}
            </View>
          </ScrollView>
        ) : (
          <View style={styles.picture}>
            {kind === 'succeeded' ? <Icon name="ImageSuccessCheckMark" size={185} /> : null}
          </View>
        )}
        <Footer safeArea>
          <Button
            green={kind === 'succeeded'}
            label={label}
            onPress={onPress}
            orange={kind === 'unconfirmed'}
            red={kind === 'failed'}
            style={AppStyles.stretchSelf}
            testID="outcome-button"
          />
        </Footer>
      </SafeAreaView>
    </View>
  );
}

const styles = StyleService.create({
  page: { flex: 1, alignSelf: 'stretch', backgroundColor: '$background' },
  ground: { flex: 1, alignItems: 'center' },
  signed: { backgroundColor: '$lightBlue' },
  succeeded: {},
  tinted: { backgroundColor: '$lightGreen' },
  failed: { backgroundColor: '$lightRed' },
  unconfirmed: { backgroundColor: '$lightOrange' },
  heading: { paddingTop: 60, paddingBottom: 30, paddingHorizontal: AppSizes.paddingSml },
  content: { paddingHorizontal: AppSizes.paddingSml, paddingBottom: AppSizes.paddingSml },
  card: { padding: 20, backgroundColor: '$background', borderRadius: AppSizes.cardRadius },
  picture: { flex: 1, justifyContent: 'center' },
});
