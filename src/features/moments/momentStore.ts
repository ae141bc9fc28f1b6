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
import { type OpenedMoment, openedMomentActions } from './openedMoment.ts';
import type { Moment } from './records.ts';

interface MomentState extends Loading, OpenedMoment {
  /** The timeline, newest first. */
  moments: Moment[];
  /** The titles of summaries by moment, for moments without a title of their own. */
  timelineAiTitles: Record<number, string>;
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
  (): MomentState => ({
    moments: [],
    timelineAiTitles: {},
    loading: false,
    detailLoading: false,
    summaryJobs: {},
  }),
  (set, get) => {
    function accept(detail: MomentDetail): void {
      const { moment, summary_document } = detail;
      const { moments, currentDetail, timelineAiTitles } = get();
      const title = summary_document?.title.trim();
      set({
        moments: withMoment(moments, moment),
        currentDetail:
          currentDetail?.moment.id === moment.id
            ? {
                ...detail,
                editable_transcript:
                  detail.editable_transcript ?? currentDetail.editable_transcript,
              }
            : currentDetail,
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

    async function followToEnd(id: number, begin?: () => Promise<unknown>): Promise<void> {
      const detail = await asSummaryJob(id, async () => {
        await begin?.();
        const followed = await followMoment(id, accept);
        // What is open is read whole once more; a failure leaves what was read on the way.
        if (get().currentDetail?.moment.id === id) await opened.refreshMoment(id).catch(() => {});
        return followed;
      });
      if (detail?.moment.status !== 'failed') return;
      const { processing_error: error } = detail.moment;
      throw new ReportedFailure(error?.message || t('errors.summaryFailed'), { ...error });
    }

    const opened = openedMomentActions({
      set,
      get,
      accept,
      replaceMoment(moment) {
        const { moments, currentDetail } = get();
        set({
          moments: moments.map((each) => (each.id === moment.id ? moment : each)),
          currentDetail:
            currentDetail?.moment.id === moment.id ? { ...currentDetail, moment } : currentDetail,
        });
      },
      follow: followToEnd,
    });

    return {
      ...opened,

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
        followToEnd(id, () => momentProcessingApi.processMoment(id, loadSummaryDetailLevel())),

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
