/*
 * Puts the correction requests behind a dynamic import of `calls.ts`.
 */
import { lazyApi } from '#transport/calls/lazyApi.ts';

export const speakerCorrectionApi = lazyApi(() => import('./calls.ts'));
