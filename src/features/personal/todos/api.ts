import { lazyApi } from '#transport/calls/lazyApi.ts';

export const todosApi = lazyApi(() => import('./calls.ts'));
