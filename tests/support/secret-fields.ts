/**
 * Hidden fields whose text a browser would offer to save: a page that has one reports it as soon as something is typed.
 */
import type { Page } from 'playwright-core';

export const watchSecretFields = (page: Page) =>
  page.addInitScript(() => {
    const judge = ({ target }: Event) => {
      if (!(target instanceof HTMLInputElement) || target.type !== 'password') return;
      // Browsers take no form of this size for a log-in.
      if (target.form && target.form.elements.length > 200) return;
      console.error('A browser would offer to save what is typed here:', target.outerHTML);
    };
    addEventListener('input', judge, { capture: true });
  });
