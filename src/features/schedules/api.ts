import { lazyApi } from '#transport/calls/lazyApi.ts';

/** The user's appointments and their reminders. */
export const schedulesApi = lazyApi(() => import('./calls.ts'));
