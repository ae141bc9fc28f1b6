import type { SpeakerReviewPrompt } from '#features/speakers/review/prompt.ts';
import type { SummaryRun } from '#records/summary/run.ts';
import type { MomentDetail } from '#records/moments/momentDetail.ts';
import type { SummaryJobs } from '../processing/jobProgress.ts';
import type { Moment } from '#records/moments/moment.ts';

/** Why a moment could not be opened. */
export interface DetailLoadError {
  momentId: number;
  message: string;
  /** It is gone, or belongs to somebody else. */
  unavailable: boolean;
}

/** All maps are by moment. */
export interface MomentState {
  /** The timeline, newest first, as far as it was asked for. */
  moments: Moment[];
  hasMoreMoments: boolean;
  loading: boolean;
  loadingMoreMoments: boolean;
  /** Why the timeline could not be read, and why not further. */
  listLoadError?: unknown;
  loadMoreError?: unknown;
  /** The titles of summaries, for moments without a title of their own. */
  timelineAiTitles: Record<number, string>;

  /** The moment that the user looks at. */
  currentDetail?: MomentDetail;
  /** Nothing of it can be shown yet. */
  detailLoading: boolean;
  detailLoadError?: DetailLoadError;
  detailLoadCause?: unknown;

  /** The moments that are being processed. */
  summaryJobs: SummaryJobs;
  /** The runs of what is being recorded now, on any device of the user. */
  recordingRuns: Record<number, SummaryRun>;
  /** The questions who spoke that wait for the user. */
  speakerReviews: Record<number, SpeakerReviewPrompt>;
  /** What to tell about the last failure. */
  error?: string;
}

export const firstMomentState = (): MomentState => ({
  moments: [],
  hasMoreMoments: false,
  loading: false,
  loadingMoreMoments: false,
  timelineAiTitles: {},
  detailLoading: false,
  summaryJobs: {},
  recordingRuns: {},
  speakerReviews: {},
});

/** The moment if the user looks at it. */
export const openDetail = (
  { currentDetail }: MomentState,
  momentId: number,
): MomentDetail | undefined => (currentDetail?.moment.id === momentId ? currentDetail : undefined);

/** A moment as it is known: as its page shows it, else as the timeline does. */
export const knownMoment = (state: MomentState, momentId: number): Moment | undefined =>
  openDetail(state, momentId)?.moment ?? state.moments.find(({ id }) => id === momentId);
