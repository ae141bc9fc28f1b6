import { lazyApi } from '#transport/calls/lazyApi.ts';

/** What the service has learned of the user. */
export const profileApi = lazyApi(() => import('./profileCalls.ts'));
