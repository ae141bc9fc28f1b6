import { lazyApi } from '#transport/calls/lazyApi.ts';

/** Requests for the runs of the service that write summaries. */
export const summaryRunsApi = lazyApi(() => import('./calls.ts'));
