import type { SharedLiveView } from './shareLiveProjection.ts';

/** Whether a shared recording has failed or was cancelled, so that its transcript and summary don't change any more. */
export const hasFailed = (view?: SharedLiveView): boolean =>
  view?.state === 'failed' || view?.state === 'cancelled';
