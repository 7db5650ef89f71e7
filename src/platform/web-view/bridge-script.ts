/**
 * The script that the relay puts at the start of each page's head. It hands the app a port that belongs to this one
 * document, and offers the page the two ends that web views of phones have: `ReactNativeWebView.postMessage`, and
 * `message` events on window and document.
 */
export const greeting = 'kelvo:page';

export const bridgeScript = `(() => {
  const { port1, port2 } = new MessageChannel();
  const tell = (target, data) => target.dispatchEvent(new MessageEvent('message', { data }));
  port1.onmessage = ({ data }) => [document, window].forEach((target) => tell(target, data));
  window.ReactNativeWebView = { postMessage: (text) => port1.postMessage(String(text)) };
  parent.postMessage('${greeting}', '*', [port2]);
})()`;
