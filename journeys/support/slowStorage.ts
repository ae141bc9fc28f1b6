/*
 * Answers the page's `getItem` calls for local storage from a copy made when the page starts. The
 * page's own writes reach the real storage and the copy at once. A change by another window
 * reaches the copy, and the page's listeners, only 200 ms after its storage event.
 */
import type { BrowserContext } from '@playwright/test';

/** Lets each window see changes of local storage by other windows late, as can happen on a busy device. */
export const slowDownStorage = (context: BrowserContext): Promise<unknown> =>
  context.addInitScript(() => {
    if (!location.protocol.startsWith('http')) return;
    const delay = 200;
    const { getItem, setItem, removeItem } = Storage.prototype;
    const shown = new Map<string, string>(Object.entries(localStorage));
    const show = (key: string, value: string | null) =>
      value === null ? shown.delete(key) : shown.set(key, value);
    Storage.prototype.getItem = function (key) {
      return this === localStorage ? (shown.get(key) ?? null) : getItem.call(this, key);
    };
    Storage.prototype.setItem = function (key, value) {
      setItem.call(this, key, value);
      if (this === localStorage) show(key, value);
    };
    Storage.prototype.removeItem = function (key) {
      removeItem.call(this, key);
      if (this === localStorage) show(key, null);
    };
    window.addEventListener('storage', (event) => {
      if (!event.isTrusted || event.storageArea !== localStorage) return;
      event.stopImmediatePropagation();
      setTimeout(() => {
        show(event.key!, event.newValue);
        // An event made by a script isn't trusted, so the check at the top lets this one through
        // to the page's own listeners instead of delaying it again.
        window.dispatchEvent(new StorageEvent('storage', event));
      }, delay);
    });
  });
