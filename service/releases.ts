import type { Family } from './ground/calls.ts';
import { Refusal } from './ground/refusal.ts';

/** Releases of the native applications, of which this service has none to give away. */
export const releases: Family = () => {
  const latest = () => {
    throw new Refusal(404, 'APP_RELEASE_NOT_FOUND', 'There is no release for this platform');
  };
  return { calls: [['GET', '/app/releases/latest', 'anyone', latest]] };
};
