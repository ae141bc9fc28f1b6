import { lazyApi } from '#transport/calls/lazyApi.ts';

/** Every way into an account. */
export const signInApi = lazyApi(() => import('./signin/calls.ts'));

/** The signed-in user's own account. */
export const accountApi = lazyApi(() => import('./calls.ts'));

export const miniProgramAuthApi = lazyApi(() => import('./externalSignIn/miniProgramAuthApi.ts'));
