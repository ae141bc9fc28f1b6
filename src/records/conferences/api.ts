import { lazyApi } from '#transport/calls/lazyApi.ts';

/** What anybody may ask about conferences, signed in or not. */
export const conferenceApi = lazyApi(() => import('./publicCalls.ts'));

/** What a signed-in organizer does with the conferences that they run. */
export const organizerApi = lazyApi(() => import('./organizerCalls.ts'));
