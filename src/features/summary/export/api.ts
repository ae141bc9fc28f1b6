import { lazyApi } from '#transport/calls/lazyApi.ts';

/** Files that the service makes of moments. */
export const exportsApi = lazyApi(() => import('./calls.ts'));
