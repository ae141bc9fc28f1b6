import { lazyApi } from '#transport/calls/lazyApi.ts';

/** Calls that help the user to name the speakers of a finished moment. */
export const voiceprintReviewApi = lazyApi(() => import('./calls.ts'));
