import { lazyApi } from '#transport/calls/lazyApi.ts';

/** Requests for the user's appointments and their reminders. */
export const schedulesApi = lazyApi(() => import('./calls.ts'));
