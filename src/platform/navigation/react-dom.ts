/**
 * The functions of the renderer that the shell uses. The renderer creates errors while it loads, and for each error the
 * browser reads the file again that has imported it. The build therefore puts this module into a small file.
 */
export { createPortal, flushSync } from 'react-dom';
export { createRoot } from 'react-dom/client';
