/*
 * Puts the request functions behind a dynamic import, apart from their callers.
 */
import { lazyApi } from '#transport/calls/lazyApi.ts';

export const managedRecordingApi = lazyApi(() => import('./calls.ts'));
