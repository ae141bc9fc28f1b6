import type { Loading } from '#base/loading.ts';
import type { SpeakerReviewPrompt } from '#features/speakers/review/prompt.ts';
import type { SummaryRun } from '#models/summary/run.ts';
import type { MomentDetail } from '#models/moments/momentDetail.ts';
import type { SummaryJobs } from '../processing/jobProgress.ts';
import type { Moment } from '#models/moments/moment.ts';

/** All maps are by moment. */
export interface MomentState {
  /** The timeline, newest first, as far as it was asked for. */
  moments: Moment[];
  hasMoreMoments: boolean;
  /** The first page has been read. */
  isListed: boolean;
  /** The reading of its first page, and of the next one. */
  listing: Loading;
  listingMore: Loading;
  /** The titles of summaries, for moments without a title of their own. */
  timelineAiTitles: Record<number, string>;

  /** The moment that the user looks at. */
  currentDetail?: MomentDetail;
  /** Loading means that nothing of it can be shown yet. */
  opening: Loading & { momentId?: number };

  /** The moments that are being processed. */
  summaryJobs: SummaryJobs;
  /** The runs of what is being recorded now, on any device of the user. */
  recordingRuns: Record<number, SummaryRun>;
  /** The questions who spoke that wait for the user. */
  speakerReviews: Record<number, SpeakerReviewPrompt>;
}

export const firstMomentState = (): MomentState => ({
  moments: [],
  hasMoreMoments: false,
  isListed: false,
  listing: { loading: false },
  listingMore: { loading: false },
  timelineAiTitles: {},
  opening: { loading: false },
  summaryJobs: {},
  recordingRuns: {},
  speakerReviews: {},
});

/** Whether there are any moments; nothing while that is not known. A list that cannot be read may hold some. */
export const hasMoments = ({ moments, isListed, listing }: MomentState): boolean | undefined =>
  moments.length > 0 || (isListed ? false : listing.error !== undefined || undefined);

/** The moment if the user looks at it. */
export const openDetail = (
  { currentDetail }: MomentState,
  momentId: number,
): MomentDetail | undefined => (currentDetail?.moment.id === momentId ? currentDetail : undefined);

/** A moment as it is known: as its page shows it, else as the timeline does. */
export const knownMoment = (state: MomentState, momentId: number): Moment | undefined =>
  openDetail(state, momentId)?.moment ?? state.moments.find(({ id }) => id === momentId);

/** Deleted elsewhere, a moment leaves the timeline, too, and nobody is asked any more who spoke in it. */
export function withoutMoment(state: MomentState, momentId: number): Partial<MomentState> {
  const { [momentId]: _unasked, ...speakerReviews } = state.speakerReviews;
  const moments = state.moments.filter(({ id }) => id !== momentId);
  return { moments, speakerReviews };
}
