import { lazyApi } from '#transport/calls/lazyApi.ts';

/** Requests for files that the service creates from moments. */
export const exportsApi = lazyApi(() => import('./calls.ts'));
