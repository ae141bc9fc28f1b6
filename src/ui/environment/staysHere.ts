import type { MouseEvent } from 'react';
import { isNativeShell } from '#hosts/facts.ts';

/**
 * Whether a click on a link should open the page in this tab. With a modifier key, a browser opens a new tab, but
 * native shells have no tabs.
 */
export const staysHere = (event: MouseEvent): boolean =>
  isNativeShell() || !(event.metaKey || event.ctrlKey || event.shiftKey || event.altKey);
