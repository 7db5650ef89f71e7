/**
 * The script that the relay puts at the start of each page's head.
 *
 * It connects the page with the app through a port that belongs to this one document. The page gets the same interface
 * as in the web views of phones: `ReactNativeWebView.postMessage`, and `message` events on window and document.
 *
 * It keeps the page's own steps out of the history of the browser tab. The app goes back in that history whenever
 * something closes, and would otherwise also take the page one step back, or load it again.
 *
 * It gives the focus to the first heading when the page has no controls. The Tab key would skip such a page, and people
 * couldn't scroll it by key. A heading is better than the whole page, for which screen readers say nothing.
 *
 * It tells the app about the Escape key, unless the page uses that key itself, and where people press. The second half
 * of a double tap may come down in the app, when the page has been closed or covered meanwhile.
 *
 * It makes screen readers name the first element that gets the focus. A screen reader that enters a page silently
 * chooses a place there, and says nothing if the focus comes to the same place. So the focus first goes to an empty
 * element. Text fields get the focus directly.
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

  addEventListener('click', ({ detail, clientX, clientY }) => {
    if (detail > 0) port1.postMessage([clientX, clientY]);
  }, true);

  const emptyPlace = Object.assign(document.createElement('em'), { tabIndex: -1 });
  emptyPlace.style.cssText = 'position: fixed; outline: none';
  let isKnown = false;
  addEventListener('blur', () => { isKnown = false; });
  addEventListener('focusin', ({ target }) => {
    const isSilent = !isKnown && target.matches(':focus-visible:read-only');
    isKnown = true;
    if (!isSilent) return;
    // The root element is outside the part that the page's own scripts and styles expect to control.
    document.documentElement.append(emptyPlace);
    emptyPlace.focus();
    const arrive = (event) => {
      removeEventListener('keydown', arrive, true);
      if (!document.hasFocus() || document.activeElement !== emptyPlace) return;
      target.focus();
      // The space bar would press the empty element, which had the focus when the key went down.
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
