import type { MouseEvent } from 'react';
import { isNativeShell } from '#hosts/facts.ts';

/** Whether a click on a link is for this page. With a modifier key a browser opens another tab; the native shells have none. */
export const staysHere = (event: MouseEvent): boolean =>
  isNativeShell() || !(event.metaKey || event.ctrlKey || event.shiftKey || event.altKey);
