/*
 * Reaches the hotword calls through a dynamic import of `calls.ts`.
 */
import { lazyApi } from '#transport/calls/lazyApi.ts';

export const hotwordsApi = lazyApi(() => import('./calls.ts'));
