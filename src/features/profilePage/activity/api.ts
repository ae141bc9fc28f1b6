import { lazyApi } from '#transport/calls/lazyApi.ts';

/** What the user did, day by day. Days are written as "2026-03-05". */
export const activityApi = lazyApi(() => import('./calls.ts'));
