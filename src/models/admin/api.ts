import { lazyApi } from '#transport/calls/lazyApi.ts';

/** Who may administer the service, and how far. */
export const adminAccessApi = lazyApi(() => import('./calls.ts'));
