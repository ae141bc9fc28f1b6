import { lazyApi } from '#transport/calls/lazyApi.ts';

/** Questions to the assistant of a conference session, which anybody may ask. */
export const conferenceChatApi = lazyApi(() => import('./calls.ts'));
