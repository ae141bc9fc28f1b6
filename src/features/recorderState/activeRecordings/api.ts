/*
 * Gives `lazyApi` a dynamic import, so `calls.ts` isn't imported statically here.
 */
import { lazyApi } from '#transport/calls/lazyApi.ts';

export const activeRecordingsApi = lazyApi(() => import('./calls.ts'));
