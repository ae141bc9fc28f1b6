import { lazyApi } from '#transport/calls/lazyApi.ts';

/** Corrections of speakers that the service took for somebody else. */
export const speakerCorrectionApi = lazyApi(() => import('./calls.ts'));
