import { lazyApi } from '#transport/calls/lazyApi.ts';

/** The runs of the service that write summaries. */
export const summaryRunsApi = lazyApi(() => import('./calls.ts'));
