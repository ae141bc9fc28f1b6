import { lazyApi } from '#transport/calls/lazyApi.ts';

/** Requests for the user's activity on each day. Days are written as "2026-03-05". */
export const activityApi = lazyApi(() => import('./calls.ts'));
