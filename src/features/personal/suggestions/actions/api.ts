import { lazyApi } from '#transport/calls/lazyApi.ts';

/** Requests that accept or dismiss suggestions. */
export const suggestionActionsApi = lazyApi(() => import('./calls.ts'));
