/**
 * Shows one control of the toolkit. The address says which one, for instance `?show=Fields`. What the control reports
 * is shown in the page.
 */
import { createRef, type ReactNode, useState } from 'react';
import { createRoot } from 'react-dom/client';
import { Animated, RefreshControl, ScrollView, Switch, Text, TextInput, TouchableOpacity, View } from 'react-native';
import { DragPanel } from '#/platform/drag-panel';
import { loadFonts } from '#/platform/fonts';
import { QrCamera } from '#/platform/qr-camera';
import { QRCode } from '#/platform/qr-code';
import { configureWebView, WebView } from '#/platform/web-view';

/**
 * Read once when the page loads. `show` picks the control, while `relay`, `uri` and `value` are
 * passed on to the controls that need them.
 */
const parameters = new URLSearchParams(location.search);

/**
 * The texts run from `Row 0` to `Row 29`. They are all different, so the lists below can use them
 * as keys.
 */
const rows = Array.from({ length: 30 }, (_, index) => `Row ${index}`);

/** Returns a list of lines, and a function that adds one. Tests wait for these lines. */
function useReport(): [ReactNode, (line: string) => void] {
  // The updater function gets the latest lines. Two reports in the same tick are therefore both
  // kept, even if they come from a callback of an older render.
  const [lines, setLines] = useState<string[]>([]);
  const list = lines.map((line, index) => (
    // biome-ignore lint/suspicious/noArrayIndexKey: lines are only added.
    <Text key={index} testID="report">
      {line}
    </Text>
  ));
  return [<View key="report">{list}</View>, (line) => setLines((all) => [...all, line])];
}

function Fields() {
  // The field shows the state, not what was typed. If `12` becomes `12a`, the pattern fails, the
  // state stays `12` and the letter disappears. An empty text passes, so the field can be cleared.
  const [digits, setDigits] = useState('12');
  // The length is shown from the state, so a test can tell whether all characters arrived although
  // the field hides them.
  const [secret, setSecret] = useState('');
  // This goes from hidden to shown and not back. The same input stays mounted meanwhile, so its
  // text has to survive the change.
  const [isHidden, setIsHidden] = useState(true);
  return (
    <View>
      <TextInput testID="digits" value={digits} onChangeText={(text) => /^\d*$/.test(text) && setDigits(text)} />
      <TextInput testID="secret" value={secret} secureTextEntry={isHidden} selectTextOnFocus onChangeText={setSecret} />
      <TouchableOpacity testID="show" onPress={() => setIsHidden(false)}>
        <Text>Show</Text>
      </TouchableOpacity>
      <Text testID="length">{secret.length}</Text>
    </View>
  );
}

/** A switch that is disabled as soon as it is turned on, as while a change is being stored. Here this never ends. */
function BusySwitch() {
  const [isOn, setIsOn] = useState(false);
  return <Switch accessibilityLabel="Push" disabled={isOn} onValueChange={setIsOn} value={isOn} />;
}

/**
 * It has no space to break at and is wider than the 200 pixels below. It is shown wrapped within
 * centred views, beside a label in a row, and cut in the middle.
 */
const address = 'https://shop.example/pay/rHb9CJAWyB4rj91VRWn96DkukG4bwdtyTh';

function Texts() {
  // These 28 characters don't fit on one line of 200 pixels at size 24, so the font has to shrink.
  // A tap puts `1 XRP` into the same element, whose size must then be worked out again for the
  // short text.
  const [text, setText] = useState('1,234,567,890,123.123456 XRP');
  // The last texts have letters that reach below the baseline, and a line height of 37 under a
  // font size of 40. They show whether a limit of one or two lines cuts off the letters' lower
  // ends.
  return (
    <View style={{ width: 200 }}>
      <View style={{ alignItems: 'center' }}>
        <View style={{ alignItems: 'center' }}>
          <Text testID="long word">{address}</Text>
        </View>
      </View>
      <View style={{ flexDirection: 'row' }}>
        <Text testID="label">Address:</Text>
        <Text>{address}</Text>
      </View>
      <Text testID="cut" ellipsizeMode="middle" numberOfLines={1}>
        {address}
      </Text>
      <TouchableOpacity testID="shorten" onPress={() => setText('1 XRP')}>
        <Text testID="fitting" adjustsFontSizeToFit numberOfLines={1} style={{ fontSize: 24 }}>
          {text}
        </Text>
      </TouchableOpacity>
      {[1, 2].map((lines) => (
        <Text key={lines} testID="deep" numberOfLines={lines} style={{ fontSize: 40, lineHeight: 37 }}>
          gypq
        </Text>
      ))}
    </View>
  );
}

function List() {
  const [refreshing, setRefreshing] = useState(false);
  const [report, add] = useReport();
  // The spinner follows `refreshing`, so the state must become true here and false again later.
  // The 300 milliseconds take the place of loading.
  const refresh = () => {
    add('refresh');
    setRefreshing(true);
    setTimeout(() => setRefreshing(false), 300);
  };
  // The report has a fixed height. Without it, each new line would push the list down while a test
  // is touching it.
  return (
    <View style={{ flex: 1 }}>
      <View style={{ height: 100 }}>{report}</View>
      <ScrollView testID="list" refreshControl={<RefreshControl refreshing={refreshing} onRefresh={refresh} />}>
        {rows.map((row) => (
          <TouchableOpacity key={row} style={{ height: 60 }} onPress={() => add(`press ${row}`)}>
            <Text>{row}</Text>
          </TouchableOpacity>
        ))}
      </ScrollView>
    </View>
  );
}

function Panel() {
  const [report, add] = useReport();
  // The ref and the animated value are made once and kept in state. Each report renders this
  // component again, and a new `Animated.Value` would start at 800 instead of where the panel is.
  const [panel] = useState(() => createRef<DragPanel>());
  const [top] = useState(() => new Animated.Value(800));
  // The panel starts at snap point 0, and `Open` moves it to snap point 1, at 400. The upper bound
  // of 380 lies 20 above that. The inner list holds 30 rows of 40, so 1200 in a window of at most
  // 200, and has to scroll inside a panel that can be dragged itself.
  return (
    <View style={{ flex: 1 }}>
      <TouchableOpacity testID="open" onPress={() => panel.current?.snapTo(1)}>
        <Text>Open</Text>
      </TouchableOpacity>
      {report}
      <DragPanel
        ref={panel}
        testID="panel"
        initialY={800}
        snapPoints={[{ y: 800 }, { y: 400 }]}
        topBound={380}
        animatedY={top}
        onSettle={(index) => add(`settled ${index}`)}
        style={{ height: 440, backgroundColor: '#ccd' }}
      >
        <Text testID="handle" style={{ height: 80 }}>
          Drag me
        </Text>
        <ScrollView testID="inner" style={{ maxHeight: 200 }}>
          {rows.map((row) => (
            <Text key={row} style={{ height: 40 }}>
              {row}
            </Text>
          ))}
        </ScrollView>
      </DragPanel>
    </View>
  );
}

function Page() {
  const [report, add] = useReport();
  // Kept in state for the same reason as in `Panel`: reports render this component again, and
  // `Send` needs the web view that is mounted.
  const [page] = useState(() => createRef<WebView>());
  // One state does two things in the same render: it makes the part with the web view inert, and
  // it mounts a field that takes the focus. The keys must then go to that field and not to the
  // page inside the web view.
  const [covered, setCovered] = useState(false);
  // This runs in the body of the component, so the relay is set before React renders the `WebView`
  // below.
  configureWebView({ relayUrl: parameters.get('relay') ?? '' });
  return (
    <View style={{ flex: 1 }}>
      <View style={{ flex: 1 }} {...({ inert: covered } as object)}>
        <TouchableOpacity testID="send" onPress={() => page.current?.postMessage('hello')}>
          <Text>Send</Text>
        </TouchableOpacity>
        <WebView
          ref={page}
          source={{ uri: parameters.get('uri') ?? '', headers: { 'X-Kelvo-Style': 'dark' } }}
          onLoadStart={() => add('start')}
          onLoadEnd={() => add('end')}
          onError={({ nativeEvent }) => add(`error ${nativeEvent.description}`)}
          onMessage={({ nativeEvent }) => add(`message ${nativeEvent.data}`)}
        />
      </View>
      <TouchableOpacity testID="cover" onPress={() => setCovered(true)}>
        <Text>Cover</Text>
      </TouchableOpacity>
      {covered && <TextInput testID="passcode" autoFocus />}
      {report}
    </View>
  );
}

function Camera() {
  // Only the first code of a batch is reported. An empty batch would give the line `code
  // undefined`.
  const [report, add] = useReport();
  return (
    <View style={{ flex: 1 }}>
      <QrCamera
        aim={260}
        onBarcodes={({ barcodes }) => add(`code ${barcodes[0]?.data}`)}
        notAuthorizedView={<Text testID="refused">Refused</Text>}
        notLoadedView={() => <Text>Not loaded</Text>}
        permission={{ title: 'Camera', message: 'May we?', ok: 'OK', cancel: 'Cancel' }}
      />
      {report}
    </View>
  );
}

function Code() {
  return (
    <View testID="code" style={{ width: 150, height: 150 }}>
      <QRCode value={parameters.get('value') ?? ''} style={{ width: 150, height: 150 }} />
    </View>
  );
}

/**
 * The keys are the values that `show` accepts. A new control has to be added here to be reachable.
 */
const shown: Record<string, () => ReactNode> = { Fields, BusySwitch, Texts, List, Panel, Page, Camera, Code };

const root = document.getElementById('root');
if (!root) throw new Error('The page has no root.');
/**
 * Without `show`, or with a name that isn't listed, the page stays empty instead of failing.
 */
const Shown = shown[parameters.get('show') ?? ''] ?? (() => null);
// Nothing is rendered until the fonts are there, because several controls depend on the measured
// width of text. If loading fails, the page stays empty.
loadFonts().then(() => createRoot(root).render(<Shown />));
