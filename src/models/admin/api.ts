import { lazyApi } from '#transport/calls/lazyApi.ts';

/** Calls for the roles and permissions of administrators. */
export const adminAccessApi = lazyApi(() => import('./calls.ts'));
