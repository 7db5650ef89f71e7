/**
 * The renderer makes errors while it loads, and for their stacks the browser reads again whatever file asked for it. The
 * build puts this module into a small one.
 */
export { createPortal, flushSync } from 'react-dom';
export { createRoot } from 'react-dom/client';
