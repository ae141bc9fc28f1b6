import { storedRecord } from '#base/stored.ts';
import { tabStorage } from '#hosts/tabStorage.ts';

/**
 * Whether the next session continues after the window is closed. Stored until the sign-in is complete, because the page
 * may reload or open WeChat's page in between.
 */
export const staySignedIn = storedRecord(
  'vorlane.stay_signed_in',
  (stored) => stored !== false,
  tabStorage,
);
