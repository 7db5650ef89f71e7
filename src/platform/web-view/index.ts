export { bridgeScript } from './bridge-script';
export { configureWebView } from './relay';
export { WebView, type WebViewProps } from './web-view';
