import { storedRecord } from '#base/stored.ts';
import { tabStorage } from '#hosts/tabStorage.ts';

/**
 * Whether the next session continues after the window is closed. Stored, because the page may reload during the
 * sign-in.
 */
export const staySignedIn = storedRecord(
  'vorlane.stay_signed_in',
  (stored) => stored !== false,
  tabStorage,
);
