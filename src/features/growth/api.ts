/*
 * Offers the growth calls through a dynamic import, so users of this object don't import
 * `calls.ts` statically.
 */
import { lazyApi } from '#transport/calls/lazyApi.ts';

export const growthApi = lazyApi(() => import('./calls.ts'));
