import { storedText } from '#base/stored.ts';
import { checkWebBundle, type PendingWebBundle } from './webBundle.ts';

let ready: Promise<PendingWebBundle | null> | undefined;

/**
 * Looks for a newer version of this client (a bundle). The check runs only once per page, and all callers share its
 * result.
 */
export const readyBundleOnce = (): Promise<PendingWebBundle | null> => (ready ??= checkWebBundle());

/** The version that the user has postponed. Stored until the tab is closed. */
export const dismissedBundle = storedText(
  'vorlane.webbundle_dismissed',
  () => window.sessionStorage,
);
