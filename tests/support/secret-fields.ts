/**
 * Reports hidden fields whose text a browser would offer to save. The page logs an error as soon as something is typed
 * into such a field, and the test fails.
 */
import type { Page } from 'playwright-core';

export const watchSecretFields = (page: Page) =>
  page.addInitScript(() => {
    const judge = ({ target }: Event) => {
      if (!(target instanceof HTMLInputElement) || target.type !== 'password') return;
      // Browsers don't offer it for a form with so many fields.
      if (target.form && target.form.elements.length > 200) return;
      console.error('A browser would offer to save what is typed here:', target.outerHTML);
    };
    addEventListener('input', judge, { capture: true });
  });
