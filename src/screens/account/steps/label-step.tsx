/**
 * Asks for a name for the account. If others know an imported account by a name, the step suggests that one.
 */
import { useContext, useEffect, useLayoutEffect, useRef, useState } from 'react';
import { Prompt } from '#/app/dialogs';
import { AppConfig } from '#/base/constants';
import { isOnCard } from '#/base/enums';
import { Localize } from '#/base/localize';
import { asFirst } from '#/platform/navigation/elements';
import { ResolverService } from '#/services/resolver-service';
import { TextInput } from '#/ui/kit';
import { fitLabel } from './account-label';
import { StepFrame } from './step-frame';
import { StepsContext } from './steps-context';
import { styles } from './styles';

/**
 * Two UTF-16 units long, so with the space after it, it takes 3 of the units that a label may
 * have.
 */
const cardMark = '💳';
/** Milliseconds. Then the empty field appears. A late suggestion still counts until people type. */
const patience = 5000;

/**
 * The text has two sources: what people type, and for an import the name that `ResolverService`
 * finds. Typing wins for good, whichever comes first.
 */
export function LabelStep() {
  const { wizard, account, setLabel, goNext } = useContext(StepsContext);
  const { address = '' } = account;
  const isCard = isOnCard(account);
  const isImport = wizard === 'import';
  const [text, setText] = useState(isCard ? `${cardMark} ` : '');
  const [isLoading, setIsLoading] = useState(isImport);
  const [knownName, setKnownName] = useState<string>();
  // A ref and not state, because the callback of the lookup has to read the value of the moment
  // when the answer arrives, not the one of the render that started it.
  const isTyped = useRef(false);
  const field = useRef<TextInput>(null);

  useEffect(() => {
    if (!isImport) return;
    field.current?.focus();
    // Ends only the loading state. The lookup goes on, and its answer still fills the field if
    // nobody has typed.
    const timer = setTimeout(() => setIsLoading(false), patience);
    ResolverService.getAccountName(address).then(({ name }) => {
      if (isTyped.current) return;
      setIsLoading(false);
      // For a card, "Savings" becomes "💳 Savings", while a name that already starts with the mark
      // stays as it is. The name doesn't pass through `fitLabel`, so it can be too long.
      if (name) setText(isCard && !name.startsWith(cardMark) ? `${cardMark} ${name}` : name);
      setKnownName(name);
    });
    return () => clearTimeout(timer);
  }, [isImport, isCard, address]);

  // Selects the suggested name at once, so that even the next key that people press replaces it.
  useLayoutEffect(() => {
    // Runs after the render that puts the name into the field, so there is text to select. Once
    // people type, a selection would make their next key delete what they wrote.
    if (knownName && !isTyped.current) field.current?.selectText();
  }, [knownName]);

  const edit = (typed: string) => {
    isTyped.current = true;
    setIsLoading(false);
    setText(fitLabel(typed));
  };
  // Trimmed here and not in `edit`, because a space at the end has to survive until the next word
  // is typed.
  const label = text.trim();
  const next = () => {
    // Typed text is already cut, so this is for suggested names. With a limit of 64, a card's name
    // of 63 units becomes 66 with its mark and is refused.
    if (label.length > AppConfig.accountLabelLimit) {
      return Prompt(Localize.t('global.error'), Localize.t('account.accountLabelCannotBeMoreThan'));
    }
    // Has to come before `goNext`, because the setters ignore calls once another step has opened.
    setLabel(label);
    goNext('FinishStep');
  };
  return (
    <StepFrame
      name="label"
      next={{ isDisabled: !label, onPress: next }}
      question={Localize.t('account.pleaseChooseAccountLabel')}
    >
      <TextInput
        {...(isImport && asFirst())}
        autoCapitalize="sentences"
        inputStyle={styles.label}
        isLoading={isLoading}
        onChangeText={edit}
        placeholder={Localize.t('account.accountLabel')}
        ref={field}
        testID="label-input"
        value={text}
      />
    </StepFrame>
  );
}
