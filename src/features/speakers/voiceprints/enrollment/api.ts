import { lazyApi } from '#transport/calls/lazyApi.ts';

/** Voiceprints that are made of several samples, each of which the service assesses. */
export const voiceprintEnrollmentApi = lazyApi(() => import('./calls.ts'));
