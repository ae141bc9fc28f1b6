import { deviceTimeZone } from '#i18n/deviceTimeZone.ts';
import type { State } from './state.ts';

const timeZones = (state: State) => state.table<{ uid: number; timeZone: string }>('time_zone');

/** Returns the time zone that the user's client has sent last. Until it has sent one, returns that of the service. */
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

/** Stores the time zone that a user's client sends. An empty or unknown one is ignored. */
export function noteTimeZone(state: State, uid: number, timeZone: string): void {
  if (timeZones(state).get(uid)?.timeZone === timeZone || !isTimeZone(timeZone)) return;
  timeZones(state).put(uid, { uid, timeZone });
}
