import { isNativeShell } from '#hosts/facts.ts';
import type { TextKey } from '#i18n/keys.ts';

/** The label of a button that asks for lost system audio again. Only a browser shares a screen for it. */
export const restoreLabelKey = (): TextKey =>
  isNativeShell() ? 'common.retry' : 'errors.restoreScreenShare';
