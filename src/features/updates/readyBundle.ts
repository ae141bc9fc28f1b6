import { storedText } from '#base/stored.ts';
import { checkWebBundle, type PendingWebBundle } from './webBundle.ts';

let ready: Promise<PendingWebBundle | null> | undefined;

/** One check for the life of the page, whoever asks. */
export const readyBundleOnce = (): Promise<PendingWebBundle | null> => (ready ??= checkWebBundle());

/** The version that the user put off, for as long as the tab lives. */
export const dismissedBundle = storedText(
  'vorlane.webbundle_dismissed',
  () => window.sessionStorage,
);
