import { lazyApi } from '#transport/calls/lazyApi.ts';

/** What the user decides about suggestions. */
export const suggestionActionsApi = lazyApi(() => import('./calls.ts'));
