import { lazyApi } from '#transport/calls/lazyApi.ts';

/** Calls for the files of moments. */
export const momentAssetsApi = lazyApi(() => import('./calls.ts'));
