/**
 * Fills the disk as the app sees it. Chromium then closes the database, and doesn't open it again until there is room.
 */
import type { Page } from 'playwright-core';

/** From now on, only `room` more transactions fit onto the disk. */
export const fillDisk = (page: Page, room = 0) =>
  page.evaluate((room) => {
    const [{ open }, { transaction }] = [IDBFactory.prototype, IDBDatabase.prototype];
    let left = room;
    IDBDatabase.prototype.transaction = function (tables, mode, options) {
      if (mode !== 'readwrite' || --left >= 0) return transaction.call(this, tables, mode, options);
      this.close();
      IDBFactory.prototype.open = () => {
        throw new DOMException('The disk is full.', 'QuotaExceededError');
      };
      throw new DOMException('Connection is closing because of an error: the disk is full.', 'UnknownError');
    };
    const makeRoom = () => {
      IDBFactory.prototype.open = open;
      IDBDatabase.prototype.transaction = transaction;
    };
    Object.assign(window, { makeRoom });
  }, room);

export const makeRoom = (page: Page) => page.evaluate('makeRoom()');
