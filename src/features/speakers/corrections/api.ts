import { lazyApi } from '#transport/calls/lazyApi.ts';

/** Calls that correct wrongly recognized speakers. */
export const speakerCorrectionApi = lazyApi(() => import('./calls.ts'));
