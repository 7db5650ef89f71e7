/*
 * Demonstrates an animated dialog, blurred panels and a detector for repeated presses. The dialog
 * goes through a full circle: it starts open, is dismissed through its ref, reports back through
 * onDismiss and can be opened again.
 */
import { useRef, useState } from 'react';
import { Text, View } from 'react-native';
import { AppStyles } from '#/app/theme';
import { AnimatedDialog, BlurView, Button, MultiPressDetector } from '#/ui/kit';
import type { Examples } from '../show-examples';

function Dialog() {
  // Null while the dialog is not mounted, hence the `?.` on use.
  const dialog = useRef<AnimatedDialog>(null);
  const [isOpen, setIsOpen] = useState(true);
  const [closings, setClosings] = useState(0);
  // Takes the dialog out of the tree once it reports its dismissal. The Close button calls
  // dismiss() and leaves isOpen alone; setting the flag there would bypass both the dialog's own
  // closing and the count.
  const handleDismiss = () => {
    setIsOpen(false);
    // The updater form counts every call, even two from the same render.
    setClosings((count) => count + 1);
  };
  return (
    <View style={{ height: 300 }}>
      {isOpen ? (
        <AnimatedDialog containerStyle={AppStyles.paddingSml} height={200} onDismiss={handleDismiss} ref={dialog}>
          <Text style={[AppStyles.p, AppStyles.flex1]}>Everything is up to date.</Text>
          <Button label="Close" onPress={() => dialog.current?.dismiss()} style={AppStyles.stretchSelf} />
        </AnimatedDialog>
      ) : (
        <View>
          <Text style={AppStyles.p}>{`It has closed ${closings} times.`}</Text>
          <Button label="Open" onPress={() => setIsOpen(true)} />
        </View>
      )}
    </View>
  );
}

function Hidden() {
  // Goes up once per report of the detector, so three quick presses take the text from 0 to 1.
  const [found, setFound] = useState(0);
  return (
    <MultiPressDetector onMultiPress={() => setFound(found + 1)} pressThreshold={3}>
      <Text style={AppStyles.p} testID="hidden">{`Version 1.0.0, found ${found} times`}</Text>
    </MultiPressDetector>
  );
}

export const examples: Examples = {
  'A dialog': Dialog,
  'Blurred ground': () => (
    <View style={{ height: 140 }}>
      <Text style={AppStyles.h3}>What lies behind can be guessed, but not read.</Text>
      {(['dark', 'light'] as const).map((type, index) => (
        <BlurView
          blurAmount={10}
          blurType={type}
          key={type}
          style={{ position: 'absolute', top: 0, bottom: 0, width: '50%', left: index * 175 }}
        />
      ))}
    </View>
  ),
  'Three presses in a row': Hidden,
};
