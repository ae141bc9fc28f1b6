/*
 * Gives access to the feedback calls, which a dynamic import loads.
 */
import { lazyApi } from '#transport/calls/lazyApi.ts';

export const feedbackApi = lazyApi(() => import('./calls.ts'));
