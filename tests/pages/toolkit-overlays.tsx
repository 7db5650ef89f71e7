/**
 * The frames of overlays, in a small app. What they report is shown in the page below them.
 */
import { createRef } from 'react';
import { Pressable, Text, View } from 'react-native';
import { Navigator } from '#/app/navigation/navigator';
import { loadFonts } from '#/platform/fonts';
import { preparePage } from '#/platform/frame';
import { Navigation } from '#/platform/navigation';
import { Button, OverlayCard, OverlayPanel } from '#/ui/kit';

/**
 * It lives outside the components, so the reports outlast the overlay that made them.
 */
const told: string[] = [];

/**
 * Sends the whole history each time, because the new props replace the text on the page. After
 * `chosen` and then `closed`, the report reads "chosen, closed".
 */
function tell(line: string): void {
  told.push(line);
  Navigation.updateProps('Page', { told: told.join(', ') });
}

function Page(props: { told?: string }) {
  const open = (id: 'overlay.SwitchAccount' | 'overlay.Alert' | 'overlay.ChangeLog') => (
    <Pressable onPress={() => Navigator.showOverlay(id, {} as never)} role="button" style={{ padding: 20 }}>
      <Text>{id}</Text>
    </Pressable>
  );
  return (
    <View>
      <Text testID="report">{props.told}</Text>
      {open('overlay.SwitchAccount')}
      {open('overlay.Alert')}
      {open('overlay.ChangeLog')}
    </View>
  );
}

function Panel() {
  // Each render makes a new ref. That works here, because the button's handler comes from the same
  // render as the ref that React fills.
  const panel = createRef<OverlayPanel>();
  return (
    <OverlayPanel
      button={{ label: 'Cancel' }}
      height={300}
      id="overlay.SwitchAccount"
      onClose={() => tell('closed')}
      ref={panel}
      title="Accounts"
    >
      <Button label="Choose" onPress={() => panel.current?.close(() => tell('chosen'))} />
    </OverlayPanel>
  );
}

function Card({ id, isLocked }: { id: 'overlay.Alert' | 'overlay.ChangeLog'; isLocked: boolean }) {
  const card = createRef<OverlayCard>();
  // The card hands over a promise, and `gone` is told only when that promise resolves, not when
  // the button is pressed.
  const close = () => card.current?.close((gone) => gone.then(() => tell('gone')));
  // The text has 1300 characters in a large font, so it has to cope with more content than a small
  // screen can show.
  return (
    <OverlayCard footer={<Button label="Close" onPress={close} />} id={id} isLocked={isLocked} ref={card}>
      <Text style={{ fontSize: 40 }}>{'A long text. '.repeat(100)}</Text>
    </OverlayCard>
  );
}

/**
 * The keys serve as component names and as the ids given to `showOverlay`, so both must stay
 * equal.
 */
const screens = {
  Page,
  'overlay.SwitchAccount': Panel,
  'overlay.Alert': () => <Card id="overlay.Alert" isLocked />,
  'overlay.ChangeLog': () => <Card id="overlay.ChangeLog" isLocked={false} />,
};

// Page and fonts are prepared before a component can be shown, and the components are registered
// before the launch listener sets a root that names one.
await preparePage();
await loadFonts();
for (const [name, screen] of Object.entries(screens)) Navigation.registerComponent(name, () => screen as never);
Navigation.events().registerAppLaunchedListener(() =>
  Navigation.setRoot({ root: { stack: { id: 'root', children: [{ component: { name: 'Page', id: 'Page' } }] } } }),
);
