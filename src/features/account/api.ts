import { lazyApi } from '#transport/calls/lazyApi.ts';

export const signInApi = lazyApi(() => import('./signin/calls.ts'));

/** Calls for the signed-in user's own account. */
export const accountApi = lazyApi(() => import('./calls.ts'));

export const miniProgramAuthApi = lazyApi(() => import('./externalSignIn/miniProgramAuthApi.ts'));
