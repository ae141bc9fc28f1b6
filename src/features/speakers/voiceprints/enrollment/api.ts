import { lazyApi } from '#transport/calls/lazyApi.ts';

/** Calls that create a voiceprint from several samples, each of which the service assesses. */
export const voiceprintEnrollmentApi = lazyApi(() => import('./calls.ts'));
