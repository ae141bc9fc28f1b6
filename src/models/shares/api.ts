import { lazyApi } from '#transport/calls/lazyApi.ts';

/** Links to moments for people without an account. */
export const shareApi = lazyApi(() => import('./calls.ts'));
