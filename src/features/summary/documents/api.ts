import { lazyApi } from '#transport/calls/lazyApi.ts';

/** Requests that load and change summaries. */
export const summaryDocumentsApi = lazyApi(() => import('./calls.ts'));
