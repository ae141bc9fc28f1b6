import { lazyApi } from '#transport/calls/lazyApi.ts';

/** The files of moments. */
export const momentAssetsApi = lazyApi(() => import('./calls.ts'));
