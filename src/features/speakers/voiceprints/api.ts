import { lazyApi } from '#transport/calls/lazyApi.ts';

/** Calls that read and change the user's voiceprints. */
export const voiceprintApi = lazyApi(() => import('./calls.ts'));
