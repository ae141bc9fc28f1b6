import { lazyApi } from '#transport/calls/lazyApi.ts';

/** Requests to the assistant of a conference session. Guests may send them, too. */
export const conferenceChatApi = lazyApi(() => import('./calls.ts'));
