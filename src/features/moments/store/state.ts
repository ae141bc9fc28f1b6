import type { Loading } from '#base/loading.ts';
import type { SpeakerReviewPrompt } from '#features/speakers/review/prompt.ts';
import type { Moment } from '#models/moments/moment.ts';
import type { MomentDetail } from '#models/moments/momentDetail.ts';
import type { ActiveRecordingState } from '#schema/readers/recordingState.ts';
import type { SummaryJobs } from '../processing/jobProgress.ts';

/** The state of the moment store. The keys of all maps are ids of moments. */
export interface MomentState {
  /** The loaded part of the timeline, newest first. */
  moments: Moment[];
  hasMoreMoments: boolean;
  /** Whether the first page has loaded. */
  isListed: boolean;
  /** The loading states of the first page and of the next page. */
  listing: Loading;
  listingMore: Loading;
  /** The titles of summaries, for moments without a title of their own. */
  timelineAiTitles: Record<number, string>;

  /** The moment whose page is open. */
  currentDetail?: MomentDetail;
  /** The loading state of the open moment. `loading` is false as soon as the first part can be shown. */
  opening: Loading & { momentId?: number };

  /** The progress of the moments that are being processed. */
  summaryJobs: SummaryJobs;
  /** The states of the recordings that are running or paused on any device. */
  recordingStates: Record<number, ActiveRecordingState['state'] | undefined>;
  /** The speaker reviews that the user has not answered yet. */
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
  recordingStates: {},
  speakerReviews: {},
});

/** Whether the user has any moments. Undefined while the timeline is loading, and true if it couldn't be loaded. */
export const hasMoments = ({ moments, isListed, listing }: MomentState): boolean | undefined =>
  moments.length > 0 || (isListed ? false : listing.error !== undefined || undefined);

/** Returns the moment if its page is open. */
export const openDetail = (
  { currentDetail }: MomentState,
  momentId: number,
): MomentDetail | undefined => (currentDetail?.moment.id === momentId ? currentDetail : undefined);

/** Returns a moment as its page shows it, or else as the timeline does. */
export const knownMoment = (state: MomentState, momentId: number): Moment | undefined =>
  openDetail(state, momentId)?.moment ?? state.moments.find(({ id }) => id === momentId);

const mapsByMoment = [
  'timelineAiTitles',
  'summaryJobs',
  'recordingStates',
  'speakerReviews',
] as const;

/**
 * Removes the moments that the user has deleted from the next state, because a late response may contain them. All other
 * lists and maps stay the same objects, so that React doesn't render them again.
 */
export function withoutDeleted(
  next: MomentState,
  before: MomentState,
  deleted: ReadonlySet<number>,
): MomentState {
  if (deleted.size === 0) return next;
  const kept = { ...next };
  if (next.moments.some(({ id }) => deleted.has(id)))
    kept.moments = next.moments.filter(({ id }) => !deleted.has(id));
  if (next.currentDetail && deleted.has(next.currentDetail.moment.id)) {
    const shown = before.currentDetail;
    kept.currentDetail = shown && !deleted.has(shown.moment.id) ? shown : undefined;
  }
  for (const name of mapsByMoment) {
    const entries = Object.entries(next[name]);
    const rest = entries.filter(([id]) => !deleted.has(Number(id)));
    if (rest.length < entries.length) kept[name] = Object.fromEntries(rest);
  }
  return kept;
}

/** Removes a moment that was deleted elsewhere from the timeline, together with its speaker review. */
export function withoutMoment(state: MomentState, momentId: number): Partial<MomentState> {
  const { [momentId]: _unasked, ...speakerReviews } = state.speakerReviews;
  const moments = state.moments.filter(({ id }) => id !== momentId);
  return { moments, speakerReviews };
}
