import { lazyApi } from '#transport/calls/lazyApi.ts';

/** Calls for links that show moments to people without an account. */
export const shareApi = lazyApi(() => import('./calls.ts'));
