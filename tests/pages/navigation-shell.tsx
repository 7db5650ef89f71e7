/**
 * A small app to test the navigation shell. All its screens have the same buttons. `window.shell` does what an app does
 * by itself.
 */
import { Component, memo, useLayoutEffect, useRef, useState } from 'react';
import { FlatList, Pressable, ScrollView, Text, TextInput, View } from 'react-native';
import { BackHandler } from '#/platform/back-key';
import { dialogs } from '#/platform/dialogs';
import { loadFonts } from '#/platform/fonts';
import { beginPage, preparePage } from '#/platform/frame';
import { changeLook } from '#/platform/look';
import { Navigation, type Options } from '#/platform/navigation';
import { guardFocus } from '#/platform/web-view/focus-guard';

/**
 * Only the presence of the parameter counts, so `?dark=0` is dark too.
 */
const isDark = new URLSearchParams(location.search).has('dark');
const [ground, ink] = isDark ? ['#181A21', '#ffffff'] : ['#ffffff', '#000000'];

interface Props {
  componentId: string;
  note?: string;
}

/**
 * The pages and the command listener write to this one log, in the order in which things happen.
 * `window.shell` holds the same array, so it must be added to and never replaced.
 */
const events: string[] = [];

class Page extends Component<Props> {
  override state = { text: '' };

  override componentDidMount() {
    events.push(`mounted ${this.props.componentId}`);
    // Binding tells the navigation which instance has the `componentDidAppear` to call. Without
    // it, the log would have no `appeared` lines.
    Navigation.events().bindComponent(this);
  }

  override componentWillUnmount() {
    events.push(`unmounted ${this.props.componentId}`);
  }

  componentDidAppear() {
    events.push(`appeared ${this.props.componentId}`);
  }

  override render() {
    const { componentId, note } = this.props;
    // The id of the screen is part of the test id, as in `Home push`, because several screens with
    // the same buttons can be in the document at once.
    const action = (title: string, onPress: () => unknown) => (
      <Pressable role="button" testID={`${componentId} ${title}`} onPress={onPress} style={{ padding: 12 }}>
        <Text style={{ color: '#4a6bff', fontSize: 17 }}>{title}</Text>
      </Pressable>
    );
    return (
      <View style={{ flex: 1, padding: 24 }}>
        <Text role="heading" style={{ fontSize: 28, color: ink, fontFamily: 'Proxima Nova Bold' }}>
          {componentId}
        </Text>
        <Text style={{ color: ink }}>{note}</Text>
        <TextInput
          aria-label={`${componentId} text`}
          value={this.state.text}
          onChangeText={(text) => this.setState({ text })}
          style={{ height: 44, color: ink, borderWidth: 1, borderColor: '#888', borderRadius: 8 }}
        />
        {action('push', () => Navigation.push(componentId, { component: { name: 'Page', id: 'pushed' } }))}
        {action('modal', () => showModal('modal'))}
        {action('alert', () => dialogs.alert({ title: 'Hello', message: 'An alert' }))}
        <ScrollView testID={`${componentId} list`} style={{ maxHeight: 60 }}>
          <View style={{ height: 600 }} />
        </ScrollView>
      </View>
    );
  }
}

/**
 * The same screen as `Page`, but its static options hide the tabs. `showModal` uses it.
 */
class FullPage extends Page {
  static options: Options = { bottomTabs: { visible: false } };
}

function Sheet({ componentId }: Props) {
  // A sheet can be shown as an overlay or as a modal, and its props don't say which. So it asks
  // for both to be dismissed under its id.
  const close = () => Promise.all([Navigation.dismissOverlay(componentId), Navigation.dismissModal(componentId)]);
  return (
    <View style={{ flex: 1, justifyContent: 'flex-end' }}>
      <View style={{ height: 200, padding: 24, backgroundColor: '#8a94b8' }}>
        <Text>{componentId}</Text>
        <Pressable role="button" onPress={close}>
          <Text>close</Text>
        </Pressable>
      </View>
    </View>
  );
}

/**
 * It asks for the focus again every 20 ms, so taking the focus away once is not enough. Each key
 * that reaches it is posted to the parent, where it can be noticed.
 */
const thief = `<input><script>
  setInterval(() => { window.focus(); document.querySelector('input').focus(); }, 20);
  addEventListener('keydown', ({ key }) => parent.postMessage(key, '*'));
</script>`;

/** A page that tries to catch the keys that people type elsewhere. */
function Thief() {
  const frame = useRef<HTMLIFrameElement>(null);
  const [isCaught, setIsCaught] = useState(false);
  // The guard starts in a layout effect, as soon as the frame is in the document. What
  // `guardFocus` returns becomes the cleanup of the effect. Once the frame is caught, the state
  // removes it from the page.
  useLayoutEffect(() => (frame.current ? guardFocus(frame.current, () => setIsCaught(true)) : undefined), []);
  return isCaught ? null : (
    <iframe ref={frame} sandbox="allow-scripts" src={`data:text/html,${encodeURIComponent(thief)}`} title="Thief" />
  );
}

/**
 * This is a plain object outside React's state, so changing the word draws nothing by itself.
 */
const look = { word: 'Hello' };
/**
 * Without props, `memo` skips this component whenever its parent renders again. A new word
 * therefore shows only if a change of look reaches components behind `memo`.
 */
const Word = memo(() => <Text testID="word">{look.word}</Text>);
/**
 * This function and `words` are defined outside `Rows`, so the list gets the same references at
 * each render. Defined inside, they would be new each time and could redraw the rows for that
 * reason alone.
 */
const drawWord = () => <Word />;
const words = ['1'];

/** A list whose rows never get new props. */
const Rows = () => <FlatList data={words} renderItem={drawWord} />;

/**
 * The word is set first, so that whatever `changeLook` draws already finds it.
 */
function speak(word: string) {
  look.word = word;
  changeLook();
}

function Broken() {
  // It fails at each render until a test sets `window.paint`. After that, another attempt to
  // render succeeds.
  if (!('paint' in window)) throw new Error('Out of paint');
  return <Text>Painted</Text>;
}

const showModal = (id: string, options: Options = {}) =>
  Navigation.showModal({ stack: { id, children: [{ component: { name: 'FullPage', id, options } }] } });

const tabs = ['Home', 'Events', 'Actions', 'Kiplets', 'Settings'];
/**
 * Only Kiplets loses its final s: `Kiplets` gives `icon_tabbar_kiplet`, while `Events` gives
 * `icon_tabbar_events`.
 */
const icon = (name: string) => ({
  uri: `icon_tabbar_${name.toLowerCase().replace(/s$/, (s) => (name === 'Kiplets' ? '' : s))}`,
});

function tabStack(name: string) {
  const plain = icon(name).uri;
  // Actions looks the same selected or not. Home gets `icon_tabbar_home_selected`, with `_light`
  // added in the dark.
  const selected = name === 'Actions' ? plain : `${plain}_selected${isDark ? '_light' : ''}`;
  // Pressing Actions does not select its tab. It has no text either, so only the accessibility
  // label names it.
  const bottomTab = {
    selectTabOnPress: name !== 'Actions',
    text: name === 'Actions' ? '' : name,
    accessibilityLabel: name,
    icon: { uri: plain, scale: 0 },
    selectedIcon: { uri: selected, scale: 0 },
    testID: `tab-${name}`,
    textColor: isDark ? '#ACB1C1' : '#606885',
    selectedTextColor: ink,
    fontFamily: 'Proxima Nova Extrabold',
    iconInsets: { top: 1 },
  };
  return {
    stack: { id: `tab-${name}`, children: [{ component: { name: 'Page', id: name } }], options: { bottomTab } },
  };
}

async function start() {
  // When `beginPage` returns false, nothing is registered and the title never becomes `Ready`.
  if (!beginPage()) return;
  await preparePage();
  await loadFonts();
  for (const [name, screen] of Object.entries({ Page, FullPage, Sheet, Thief, Rows, Broken })) {
    Navigation.registerComponent(name, () => screen);
  }
  const shellEvents = Navigation.events();
  // The listener is in place before `setRoot` is called at launch. Commands without a component
  // leave the end of their line empty.
  shellEvents.registerCommandListener((name, { componentId }) => events.push(`command ${name} ${componentId ?? ''}`));
  shellEvents.registerAppLaunchedListener(async () => {
    // The defaults come before `setRoot`, so the first screens already have the right background.
    Navigation.setDefaultOptions({
      layout: { backgroundColor: ground, componentBackgroundColor: ground },
      bottomTabs: { backgroundColor: ground },
    });
    await Navigation.setRoot({ root: { bottomTabs: { id: 'root', children: tabs.map(tabStack) } } });
    document.title = 'Ready';
  });
}

Object.assign(window, { shell: { Navigation, dialogs, BackHandler, events, showModal, speak } });
start();
