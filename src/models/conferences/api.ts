import { lazyApi } from '#transport/calls/lazyApi.ts';

/** What anybody may ask about conferences, signed in or not. */
export const conferenceApi = lazyApi(() => import('./publicCalls.ts'));

/** The conferences that a signed-in organizer runs. */
export const organizerApi = lazyApi(() => import('./organizerCalls.ts'));

/** How organizers make, change and describe them. */
export const conferenceEditingApi = lazyApi(() => import('./conferenceEditingCalls.ts'));

/** The sessions of such a conference, and the halls in which they take place. */
export const programmeApi = lazyApi(() => import('./programmeCalls.ts'));

/** What organizers do with the broadcasts of their sessions. */
export const organizerBroadcastApi = lazyApi(() => import('./ownBroadcastCalls.ts'));
