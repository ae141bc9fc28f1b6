import { lazyApi } from '#transport/calls/lazyApi.ts';

/** What was said, as the user can edit it. */
export const transcriptsApi = lazyApi(() => import('./calls.ts'));
