import { lazyApi } from '#transport/calls/lazyApi.ts';

/** Changes of the user's own data that the service proposes. */
export const suggestionsApi = lazyApi(() => import('./calls.ts'));

/** Apart from the calls, because it is needed later. */
export const suggestionEvents = lazyApi(() => import('./events.ts'));
