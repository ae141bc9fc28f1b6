import { findOnPath, installOnDebian } from './debian.mjs';

/**
 * Lets everything that is started from now on, browsers too, believe that it is another moment: "2027-01-01T00:10", in
 * the time zone of the machine or of TZ.
 */
export function startFakeTime(moment) {
  const seconds = Math.round((Date.parse(moment) - Date.now()) / 1000);
  if (Number.isNaN(seconds)) throw new Error(`This is no moment: ${moment}`);
  if (!findOnPath(['faketime']) && !installOnDebian('faketime'))
    throw new Error(
      'Another moment needs the package faketime, which only Debian is known to have',
    );
  Object.assign(process.env, {
    // The loader knows where the libraries of this machine are.
    LD_PRELOAD: '/usr/$LIB/faketime/libfaketimeMT.so.1',
    FAKETIME: seconds < 0 ? `${seconds}` : `+${seconds}`,
    // How long something takes stays true, and browsers, which wait by that clock, stay as fast as they are.
    FAKETIME_DONT_FAKE_MONOTONIC: '1',
    FAKETIME_FORCE_MONOTONIC_FIX: '0',
  });
}
