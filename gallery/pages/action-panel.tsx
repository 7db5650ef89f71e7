/*
 * Shows a bottom sheet with a scrolling list inside a modal. `Sheet` keeps its state outside the
 * modal, so the count of closings outlives each opening. The "Close" button doesn't hide the
 * modal; it only asks the panel to slide down. The modal goes away when the panel calls
 * `onSlideDown`, the one place that sets `isOpen` back to false.
 */
import { useRef, useState } from 'react';
import { Modal, ScrollView, Text, View } from 'react-native';
import { AppSizes, AppStyles } from '#/app/theme';
import { askBackHandlers } from '#/platform/back-key';
import { ActionPanel, Button } from '#/ui/kit';
import type { Examples } from '../show-examples';

/**
 * More rows than a sheet of about half the screen can show at once, so the list has to scroll.
 */
const names = Array.from({ length: 30 }, (_, index) => `Account ${index + 1}`);

function Sheet() {
  const panel = useRef<ActionPanel>(null);
  const [isOpen, setIsOpen] = useState(false);
  const [closings, setClosings] = useState(0);
  const [offset, setOffset] = useState(0);
  return (
    <View style={AppStyles.gapExtraSml}>
      <Button label="Open" onPress={() => setIsOpen(true)} testID="open" />
      <Text style={AppStyles.subtext} testID="report">{`Closed ${closings} times`}</Text>
      <Modal onRequestClose={askBackHandlers} transparent visible={isOpen}>
        <ActionPanel
          ref={panel}
          height={AppSizes.heightPercentageToDP(50)}
          offset={offset}
          onSlideDown={() => {
            // Builds on the latest count, not on the one of the render that made this callback.
            // Two calls for one opening would thus show up as "Closed 2 times".
            setClosings((count) => count + 1);
            setIsOpen(false);
          }}
          testID="panel"
        >
          <Text style={AppStyles.h5}>Choose an account</Text>
          <ScrollView style={AppStyles.flex1} testID="list">
            {names.map((name) => (
              <Text key={name} style={[AppStyles.p, AppStyles.paddingExtraSml]}>
                {name}
              </Text>
            ))}
          </ScrollView>
          <Button
            label="Make room"
            light
            onPress={() => {
              setOffset(200);
              panel.current?.snapTo(2);
            }}
            testID="lift"
          />
          <Button
            label="Close"
            onPress={() => panel.current?.slideDown()}
            style={{ marginVertical: 10 }}
            testID="close"
          />
        </ActionPanel>
      </Modal>
    </View>
  );
}

export const examples: Examples = { 'A bottom sheet': Sheet };
