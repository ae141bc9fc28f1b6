import { lazyApi } from '#transport/calls/lazyApi.ts';

export const projectApi = lazyApi(() => import('./calls.ts'));
