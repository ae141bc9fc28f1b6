import { lazyApi } from '#transport/calls/lazyApi.ts';

/** The user's voiceprints at the service. */
export const voiceprintApi = lazyApi(() => import('./calls.ts'));
