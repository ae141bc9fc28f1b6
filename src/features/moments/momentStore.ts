import '#base/unbuilt.ts';
import { type Loading, loadInto } from '#base/loading.ts';
import { singleFlight } from '#base/singleFlight.ts';
import { loadSummaryDetailLevel } from '#features/summary/detailLevel.ts';
import type { SummaryProgressView } from '#features/summary/model/progressView.ts';
import { ReportedFailure } from '#transport/failures/errors.ts';
import { createSessionStore } from '#transport/session/sessionStore.ts';
import { t } from '#texts/texts.ts';
import { momentsApi } from './api.ts';
import type { CreateMomentInput } from './calls.ts';
import type { MomentDetail } from './momentDetail.ts';
import { isNoSpeechFailure } from './noSpeech.ts';
import { momentProcessingApi } from './processing/api.ts';
import { followMoment } from './processing/followMoment.ts';
import type { Moment } from './records.ts';

interface MomentState extends Loading {
  /** The timeline, newest first. */
  moments: Moment[];
  /** The titles of summaries by moment, for moments without a title of their own. */
  timelineAiTitles: Record<number, string>;
  /** The moment that is open. */
  currentDetail?: MomentDetail;
  /** The moments that are being processed, with what is known of their progress. */
  summaryJobs: Record<number, SummaryProgressView | undefined>;
}

/** In its place, or in front when it is new. */
const withMoment = (moments: Moment[], moment: Moment): Moment[] =>
  moments.some(({ id }) => id === moment.id)
    ? moments.map((each) => (each.id === moment.id ? moment : each))
    : [moment, ...moments];

/** The moments of the signed-in account. */
export const useMomentStore = createSessionStore(
  (): MomentState => ({ moments: [], timelineAiTitles: {}, loading: false, summaryJobs: {} }),
  (set, get) => {
    function accept(detail: MomentDetail): void {
      const { moment, summary_document } = detail;
      const { moments, currentDetail, timelineAiTitles } = get();
      const title = summary_document?.title.trim();
      set({
        moments: withMoment(moments, moment),
        currentDetail: currentDetail?.moment.id === moment.id ? detail : currentDetail,
        timelineAiTitles: title ? { ...timelineAiTitles, [moment.id]: title } : timelineAiTitles,
      });
    }

    /** Shows a moment as being processed while the work runs. */
    async function asSummaryJob<Result>(id: number, work: () => Promise<Result>): Promise<Result> {
      set({ summaryJobs: { ...get().summaryJobs, [id]: undefined } });
      try {
        return await work();
      } finally {
        const { [id]: _ended, ...others } = get().summaryJobs;
        set({ summaryJobs: others });
      }
    }

    return {
      /** Loads the first page of the timeline. */
      loadMoments: singleFlight(() =>
        loadInto(set, async () => ({ moments: (await momentsApi.listMoments()).moments })),
      ),

      async createMoment(input: CreateMomentInput): Promise<Moment> {
        const moment = await momentsApi.createMoment(input);
        set({ moments: withMoment(get().moments, moment) });
        return moment;
      },

      /** Has a moment written down and summed up. Fails with what the service could not do. */
      processMoment: (id: number): Promise<void> =>
        asSummaryJob(id, async () => {
          await momentProcessingApi.processMoment(id, loadSummaryDetailLevel());
          const detail = await followMoment(id, accept);
          if (detail?.moment.status !== 'failed') return;
          const { processing_error: error } = detail.moment;
          throw new ReportedFailure(error?.message || t('errors.summaryFailed'), { ...error });
        }),

      /** Follows a moment that was recorded just now, and shows what was heard until there is a summary. */
      watchRecordedMoment: (id: number, preview: string): Promise<MomentDetail | undefined> =>
        asSummaryJob(id, () =>
          followMoment(
            id,
            ({ moment, ...rest }) =>
              accept({
                ...rest,
                moment:
                  moment.summary || !preview ? moment : { ...moment, transcript_preview: preview },
              }),
            ({ moment, recording }) => isNoSpeechFailure(moment) || recording !== undefined,
          ),
        ),

      /** Takes a moment as another part of the application has read it, unless a newer one is known. */
      acceptObservedMoment(detail: MomentDetail): void {
        const { id, processing_generation } = detail.moment;
        const known = get().moments.find((moment) => moment.id === id);
        if (!known || known.processing_generation <= processing_generation) accept(detail);
      },

      async deleteMoment(id: number): Promise<void> {
        await momentsApi.deleteMoment(id);
        set({ moments: get().moments.filter((moment) => moment.id !== id) });
      },
    };
  },
);
