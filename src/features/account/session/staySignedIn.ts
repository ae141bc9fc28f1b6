import { storedRecord } from '#base/stored.ts';
import { tabStorage } from '#hosts/tabStorage.ts';

/**
 * Whether the next session outlasts this window. Stored until somebody has signed in, as a reload or WeChat's page may
 * come in between.
 */
export const staySignedIn = storedRecord(
  'vorlane.stay_signed_in',
  (stored) => stored !== false,
  tabStorage,
);
