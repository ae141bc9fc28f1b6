import { isNativeShell } from '#hosts/facts.ts';
import type { TextKey } from '#i18n/keys.ts';

/**
 * Returns the label of the button that captures lost system audio again. In a browser, the user has to share the screen
 * again.
 */
export const restoreLabelKey = (): TextKey =>
  isNativeShell() ? 'common.retry' : 'errors.restoreScreenShare';
