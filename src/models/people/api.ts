import { lazyApi } from '#transport/calls/lazyApi.ts';

/** The people around the user. */
export const peopleApi = lazyApi(() => import('./calls.ts'));
