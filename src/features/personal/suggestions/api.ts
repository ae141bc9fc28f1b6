import { lazyApi } from '#transport/calls/lazyApi.ts';

/** Requests for suggestions: changes to the user's data that the service proposes. */
export const suggestionsApi = lazyApi(() => import('./calls.ts'));

/** The event stream has its own module, because it is needed later than the other requests. */
export const suggestionEvents = lazyApi(() => import('./events.ts'));
