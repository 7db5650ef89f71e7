/**
 * The script that the relay puts at the start of each page's head. It hands the app a port that belongs to this one
 * document, and offers the page the two ends that web views of phones have: `ReactNativeWebView.postMessage`, and
 * `message` events on window and document.
 *
 * It also keeps the page's own steps out of the tab's history. There they would lie between those of the app, which goes
 * back whenever something is closed: the page below would go back as well, or load anew.
 *
 * The Tab key passes over a page that has nothing to press. There the first heading takes the focus, so that keys can scroll
 * the page. Of the page as a whole, a screen reader would say nothing.
 *
 * The Escape key is told to the app, unless the page has a use of its own for it.
 *
 * A screen reader that comes into a page looks for a place of its own there, without a word. Often that is the very one that
 * has the focus. So whatever is the first to get it, fields apart, gets it by way of an empty place.
 */
export const greeting = 'kelvo:page';

export const bridgeScript = `(() => {
  const { port1, port2 } = new MessageChannel();
  const tell = (target, data) => target.dispatchEvent(new MessageEvent('message', { data }));
  port1.onmessage = ({ data }) => [document, window].forEach((target) => tell(target, data));
  window.ReactNativeWebView = { postMessage: (text) => port1.postMessage(String(text)) };
  parent.postMessage('${greeting}', '*', [port2]);

  addEventListener('load', () => {
    if (document.querySelector('a[href], button, input, select, textarea, [tabindex]')) return;
    (document.querySelector('h1, h2, h3') ?? document.body).tabIndex = 0;
  });

  addEventListener('keydown', (event) => {
    if (event.key === 'Escape' && !event.repeat) setTimeout(() => event.defaultPrevented || port1.postMessage(null));
  });

  const emptyPlace = Object.assign(document.createElement('em'), { tabIndex: -1 });
  emptyPlace.style.cssText = 'position: fixed; outline: none';
  let isKnown = false;
  addEventListener('blur', () => { isKnown = false; });
  addEventListener('focusin', ({ target }) => {
    const isSilent = !isKnown && target.matches(':focus-visible:read-only');
    isKnown = true;
    if (!isSilent) return;
    // Outside of what the page's own script and style know.
    document.documentElement.append(emptyPlace);
    emptyPlace.focus();
    const arrive = (event) => {
      removeEventListener('keydown', arrive, true);
      if (!document.hasFocus() || document.activeElement !== emptyPlace) return;
      target.focus();
      // This key presses what had the focus before it.
      if (event?.key !== ' ' || !target.matches('button, input')) return;
      event.preventDefault();
      target.click();
    };
    setTimeout(arrive, 400);
    addEventListener('keydown', arrive, true);
  });

  const { replaceState, go } = history;
  const here = () => ({ state: history.state, url: location.href });
  const show = ({ state, url }) => replaceState.call(history, state, '', url);
  const steps = [];
  let current = 0;
  history.pushState = (state, title, url) => {
    steps[current] = here();
    show({ state, url });
    current += 1;
    steps.length = current;
  };
  history.go = (distance) => setTimeout(() => {
    const step = distance && steps[current + distance];
    if (!step) return go.call(history, distance);
    steps[current] = here();
    current += distance;
    show(step);
    dispatchEvent(new PopStateEvent('popstate', { state: step.state }));
  });
  history.back = () => history.go(-1);
  history.forward = () => history.go(1);
})()`;
