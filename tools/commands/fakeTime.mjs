import { findOnPath, installOnDebian } from './debian.mjs';

/**
 * Sets a fake time for all programs that are started from now on, including browsers. The format is "2027-01-01T00:10",
 * in the time zone of the machine or of `TZ`.
 */
export function startFakeTime(moment) {
  const seconds = Math.round((Date.parse(moment) - Date.now()) / 1000);
  if (Number.isNaN(seconds)) throw new Error(`Invalid time: ${moment}`);
  if (!findOnPath(['faketime']) && !installOnDebian('faketime'))
    throw new Error('A fake time needs the package faketime, which could not be installed here');
  Object.assign(process.env, {
    // The system's loader replaces `$LIB` with the folder for libraries on this machine.
    LD_PRELOAD: '/usr/$LIB/faketime/libfaketimeMT.so.1',
    FAKETIME: seconds < 0 ? `${seconds}` : `+${seconds}`,
    // Don't change the monotonic clock. It measures durations, and browsers use it for their timers.
    FAKETIME_DONT_FAKE_MONOTONIC: '1',
    FAKETIME_FORCE_MONOTONIC_FIX: '0',
  });
}
