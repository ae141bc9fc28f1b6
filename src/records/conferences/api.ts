import { lazyApi } from '#transport/calls/lazyApi.ts';

/** What a signed-in organizer does with the conferences that they run. */
export const organizerApi = lazyApi(() => import('./calls.ts'));
