import { lazyApi } from '#transport/calls/lazyApi.ts';

/** Who the speakers of a finished moment may be. */
export const voiceprintReviewApi = lazyApi(() => import('./calls.ts'));
