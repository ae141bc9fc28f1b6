/*
 * Defers loading `calls.ts` until `lazyApi` runs the import.
 */
import { lazyApi } from '#transport/calls/lazyApi.ts';

export const momentAssetsApi = lazyApi(() => import('./calls.ts'));
