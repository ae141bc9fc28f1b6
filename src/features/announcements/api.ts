import { lazyApi } from '#transport/calls/lazyApi.ts';

/** What the operators of the service tell its users. */
export const announcementsApi = lazyApi(() => import('./calls.ts'));
