import { lazyApi } from '#transport/calls/lazyApi.ts';

/** Requests for the themes that the service offers, and for the user's choice. */
export const themesApi = lazyApi(() => import('./calls.ts'));
