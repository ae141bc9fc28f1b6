import { lazyApi } from '#transport/calls/lazyApi.ts';

/** The looks that the service offers, and the one that the user chose. */
export const themesApi = lazyApi(() => import('./calls.ts'));
