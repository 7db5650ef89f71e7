/**
 * The last step of a wizard. Its button stores the account.
 */
import { useContext } from 'react';
import { Image, Text, View } from 'react-native';
import { AppStyles, StyleService } from '#/app/theme';
import { Localize } from '#/base/localize';
import { useBackKey } from '#/platform/back-key';
import { BackgroundShapes, Button, Footer } from '#/ui/kit';
import { StepsContext } from './steps-context';
import { styles } from './styles';

/**
 * `as const` keeps the keys as literal types, which `Localize.t` can check. The lines of an entry
 * become one text with a line break between them, so `generate` shows two lines and `import` one.
 */
const texts = {
  import: { title: 'account.accountImportCompleted', lines: ['account.youJustImportedAccount'] },
  generate: {
    title: 'global.congratulations',
    lines: ['account.accountSetupCompleted', 'account.YouJustCreatedAccount'],
  },
} as const;

/**
 * Builds its own page instead of using `StepFrame`, so it has no back button and has to register
 * the back key itself.
 */
export function FinishStep() {
  const { wizard, componentId, isStoring, goNext, goBack } = useContext(StepsContext);
  // The back key still opens the step before this one. While the account is being stored, `goBack`
  // in the wizard does nothing, so the record can't change under a running store.
  useBackKey(componentId, goBack);
  const { title, lines } = texts[wizard];
  return (
    <BackgroundShapes testID={`account-${wizard}-finish-view`}>
      <View style={styles.result}>
        {wizard === 'import' ? (
          <Image source={StyleService.getImage('ImageCelebration')} style={styles.celebration} />
        ) : (
          <Image resizeMode="contain" source={StyleService.getImage('ImageComplete')} style={styles.picture} />
        )}
        <Text accessibilityRole="header" style={[AppStyles.h3, AppStyles.textCenterAligned]}>
          {Localize.t(title)}
        </Text>
        <Text style={[AppStyles.p, styles.explanation]}>{lines.map((line) => Localize.t(line)).join('\n')}</Text>
      </View>
      <Footer safeArea>
        <Button
          isLoading={isStoring}
          label={Localize.t('account.yeahLetsGo')}
          onPress={() => goNext()}
          testID="finish-button"
        />
      </Footer>
    </BackgroundShapes>
  );
}
