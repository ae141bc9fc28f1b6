import { lazyApi } from '#transport/calls/lazyApi.ts';

/** Calls for public conferences. They work without signing in. */
export const conferenceApi = lazyApi(() => import('./publicCalls.ts'));

/** Calls that load the conferences of the signed-in organizer. */
export const organizerApi = lazyApi(() => import('./organizerCalls.ts'));

/** Calls that create and change conferences, and generate their descriptions. */
export const conferenceEditingApi = lazyApi(() => import('./conferenceEditingCalls.ts'));

/** Calls for the sessions and venues of an organizer's conference. */
export const programmeApi = lazyApi(() => import('./programmeCalls.ts'));

export const organizerBroadcastApi = lazyApi(() => import('./ownBroadcastCalls.ts'));
