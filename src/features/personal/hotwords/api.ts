import { lazyApi } from '#transport/calls/lazyApi.ts';

/** Words and phrases of the user's own that speech recognition knows. */
export const hotwordsApi = lazyApi(() => import('./calls.ts'));
