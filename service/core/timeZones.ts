import { deviceTimeZone } from '#i18n/deviceTimeZone.ts';
import type { State } from './state.ts';

interface KnownTimeZone {
  uid: number;
  timeZone: string;
  /** When the user was in this time zone, in milliseconds since the epoch. */
  at?: number;
}

const timeZones = (state: State) => state.table<KnownTimeZone>('time_zone');

/** Returns the latest time zone that the user's client has sent. Until it has sent one, returns that of the service. */
export const timeZoneOf = (state: State, uid: number): string =>
  timeZones(state).get(uid)?.timeZone ?? deviceTimeZone();

function isTimeZone(timeZone: string): boolean {
  try {
    new Intl.DateTimeFormat('en', { timeZone });
    return true;
  } catch {
    return false;
  }
}

/**
 * Stores in which time zone a user was at the given time. An empty or unknown time zone is ignored, and so is one from
 * before the stored one, because a recording may be uploaded days after a journey.
 */
export function noteTimeZone(state: State, uid: number, timeZone: string, at = Date.now()): void {
  const { at: knownAt = 0 } = timeZones(state).get(uid) ?? {};
  if (at >= knownAt && isTimeZone(timeZone)) timeZones(state).put(uid, { uid, timeZone, at });
}
