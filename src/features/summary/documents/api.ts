import { lazyApi } from '#transport/calls/lazyApi.ts';

/** Summaries, and what their readers change in them. */
export const summaryDocumentsApi = lazyApi(() => import('./calls.ts'));
