/*
 * Puts the calls behind a dynamic import, so that importing this module doesn't load them.
 */
import { lazyApi } from '#transport/calls/lazyApi.ts';

export const voiceprintApi = lazyApi(() => import('./calls.ts'));
