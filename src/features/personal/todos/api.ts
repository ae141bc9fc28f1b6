import { lazyApi } from '#transport/calls/lazyApi.ts';

/** Requests for the user's todos. */
export const todosApi = lazyApi(() => import('./calls.ts'));
