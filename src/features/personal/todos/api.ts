import { lazyApi } from '#transport/calls/lazyApi.ts';

/** What the user wants to get done. */
export const todosApi = lazyApi(() => import('./calls.ts'));
