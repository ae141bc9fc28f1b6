/*
 * Puts the dictation calls behind a dynamic import, which loads them separately.
 */
import { lazyApi } from '#transport/calls/lazyApi.ts';

export const dictationApi = lazyApi(() => import('./calls.ts'));
