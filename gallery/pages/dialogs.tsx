/*
 * Opens a dialog, a sheet or a card in a transparent Modal over an ordinary page. The page keeps
 * the name of the open one in state, looks up its component in `kinds` and gives it an onClose
 * that resets the name to null. How onClose is reached differs: directly from a button, after a
 * slide down, or through the card's close method. Closing unmounts the component, so a choice made
 * inside is forgotten.
 */
import { useRef, useState } from 'react';
import { Modal, Text, View } from 'react-native';
import { AppSizes, AppStyles } from '#/app/theme';
import { askBackHandlers } from '#/platform/back-key';
import {
  ActionPanel,
  AddressText,
  AnimatedDialog,
  BackgroundShapes,
  Button,
  ChoiceRow,
  choicePanelSize,
  Icon,
  OverlayCard,
  RadioButton,
  SheetHeader,
} from '#/ui/kit';
import { address } from '../samples';
import type { Examples } from '../show-examples';

/**
 * Used by the dialog and the sheet, both as label and as React key, so the names must differ.
 */
const signers = ['Everyday', 'Savings'];

/**
 * Cancel and Sign both call onClose directly, so the Modal goes away without a call to the
 * dialog's dismiss(). RadioButton passes its value, here the name, to setSigner.
 */
function Signers({ onClose }: { onClose: () => void }) {
  const [signer, setSigner] = useState('Everyday');
  return (
    <AnimatedDialog containerStyle={AppStyles.paddingSml}>
      <SheetHeader button={{ label: 'Cancel', onPress: onClose }} title="Signing" />
      <Text style={[AppStyles.p, AppStyles.colorGrey, AppStyles.marginBottomSml]}>
        There are 2 accounts eligible to sign. Which one do you want to sign with?
      </Text>
      {signers.map((name) => (
        <RadioButton
          checked={name === signer}
          key={name}
          label={name}
          labelSmall="rNWbXHgqT4...J9uQ2aRsB"
          lessVerticalPadding
          onPress={setSigner}
          style={{ marginBottom: 10 }}
          value={name}
        />
      ))}
      <Button label="Sign" onPress={onClose} style={{ marginTop: 10 }} />
    </AnimatedDialog>
  );
}

/**
 * The height is worked out from the number of rows, so another entry in signers makes the panel
 * size follow. Choosing a row moves the check mark and leaves the sheet open; onSlideDown is what
 * ends it.
 */
function Accounts({ onClose }: { onClose: () => void }) {
  const panel = useRef<ActionPanel>(null);
  const [account, setAccount] = useState('Everyday');
  return (
    <ActionPanel height={choicePanelSize(signers.length).height} onSlideDown={onClose} ref={panel}>
      <View style={{ paddingHorizontal: 5 }}>
        <SheetHeader button={{ icon: 'IconPlus', label: 'Add account' }} title="Accounts" />
        {signers.map((name) => (
          <ChoiceRow checked={name === account} key={name} label={name} onPress={() => setAccount(name)}>
            <AddressText>{address}</AddressText>
          </ChoiceRow>
        ))}
      </View>
    </ActionPanel>
  );
}

function Warning({ onClose }: { onClose: () => void }) {
  const card = useRef<OverlayCard>(null);
  // Hands onClose to the card instead of calling it, so the card decides when the Modal goes.
  // Calling onClose here would unmount the card before its close method had run.
  const close = () => card.current?.close(onClose);
  return (
    <OverlayCard
      footer={
        <View style={[AppStyles.gapExtraSml, AppStyles.paddingTopSml]}>
          <Button label="Cancel" onPress={close} />
          <Button label="I accept the risk" light onPress={close} />
        </View>
      }
      id="overlay.Alert"
      ref={card}
    >
      <Icon name="IconInfo" size={60} style={AppStyles.imgColorOrange} />
      <Text style={[AppStyles.h5, AppStyles.colorOrange]}>Warning</Text>
      <Text style={[AppStyles.p, AppStyles.textCenterAligned]}>
        Are you sure you want to proceed? Until you write down your account secret, you will NOT be able to recover your
        account if your phone gets lost, stolen or damaged.
      </Text>
    </OverlayCard>
  );
}

/**
 * The keys are button labels and values of the `open` query parameter at once, so renaming one
 * changes both. Every component listed must accept onClose.
 */
const kinds = { Dialog: Signers, Sheet: Accounts, Card: Warning };
type Kind = keyof typeof kinds;

function OverContent() {
  // Lets the address choose what is open at first: `?open=Sheet` starts with Accounts, and no
  // parameter gives null, with nothing open. The value must match a key of `kinds` exactly,
  // capital included.
  const start = new URLSearchParams(location.search).get('open') as Kind | null;
  const [open, setOpen] = useState<Kind | null>(start);
  // Null while nothing is open, which also hides the Modal. The capital letter matters: JSX would
  // take a lowercase name for a built-in element.
  const Shown = open && kinds[open];
  // A request to close goes to askBackHandlers and not to setOpen(null), so the registered back
  // handlers determine what follows.
  return (
    <View style={{ height: AppSizes.screen.height - 100, marginHorizontal: -20 }}>
      <BackgroundShapes style={[AppStyles.paddingSml, AppStyles.gapSml]}>
        <Text style={AppStyles.h3}>Review transaction</Text>
        <Text style={AppStyles.p}>Order 2048: two loaves and a coffee</Text>
        {Object.keys(kinds).map((kind) => (
          <Button key={kind} label={kind} light onPress={() => setOpen(kind as Kind)} />
        ))}
      </BackgroundShapes>
      <Modal onRequestClose={askBackHandlers} transparent visible={Shown !== null}>
        {Shown ? <Shown onClose={() => setOpen(null)} /> : null}
      </Modal>
    </View>
  );
}

export const examples: Examples = { 'Over a page': OverContent };
