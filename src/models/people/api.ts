import { lazyApi } from '#transport/calls/lazyApi.ts';

/** Calls for the people around the user. */
export const peopleApi = lazyApi(() => import('./calls.ts'));
