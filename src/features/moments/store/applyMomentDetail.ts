import type { MomentDetail } from '#models/moments/momentDetail.ts';
import type { Moment } from '#models/moments/moment.ts';
import { momentDate } from '../timeline/groupMomentsByDay.ts';
import { keepFresherRecording } from './keepFresherRecording.ts';
import { type MomentState, openDetail } from './state.ts';

/**
 * Keeps the preview from the live transcription until the moment has a summary, because the service doesn't store the
 * preview.
 */
export const keepPreview = (moment: Moment, known?: Moment): Moment =>
  known?.transcript_preview && !moment.transcript_preview && !moment.summary?.trim()
    ? { ...moment, transcript_preview: known.transcript_preview }
    : moment;

export const replaceMoment = (moments: Moment[], moment: Moment): Moment[] =>
  moments.map((each) => (each.id === moment.id ? keepPreview(moment, each) : each));

/** Replaces the moment in the timeline, or adds it at the top. A moment that is older than all loaded ones is not added. */
export function putMoment({ moments, hasMoreMoments }: MomentState, moment: Moment): Moment[] {
  if (moments.some(({ id }) => id === moment.id)) return replaceMoment(moments, moment);
  const last = moments.at(-1);
  const isFurtherBack = hasMoreMoments && last && momentDate(moment) < momentDate(last);
  return isFurtherBack ? moments : [moment, ...moments];
}

/** Keeps the shown summary if the response contains an older version. */
function keepNewerSummary(next: MomentDetail, shown: MomentDetail): MomentDetail {
  const { summary_document: document, summary_documents: translations } = next;
  const { summary_document: old, summary_documents: oldTranslations } = shown;
  const isSame =
    next.moment.summary_run_id === shown.moment.summary_run_id &&
    next.moment.processing_generation === shown.moment.processing_generation &&
    document?.document_id === old?.document_id;
  if (!isSame || !document || !old || document.revision > old.revision) return next;
  const isOlder = document.revision < old.revision;
  return {
    ...next,
    summary_document: isOlder ? old : document,
    summary_documents: isOlder || translations.length === 0 ? oldTranslations : translations,
  };
}

/** Updates a moment in the timeline and on its page, if it is shown there. */
export function applyMomentDetail(state: MomentState, detail: MomentDetail): Partial<MomentState> {
  const { moment, summary_document } = detail;
  const { moments, timelineAiTitles } = state;
  const shown = openDetail(state, moment.id);
  const title = summary_document?.title.trim();
  return {
    moments: replaceMoment(moments, moment),
    ...(shown && {
      currentDetail: {
        ...keepNewerSummary(keepFresherRecording(detail, shown), shown),
        transcript_beginning: shown.transcript_beginning,
      },
    }),
    ...(title && { timelineAiTitles: { ...timelineAiTitles, [moment.id]: title } }),
  };
}

/** Updates a moment, and adds it to the timeline if it is missing there. */
export const takeNewDetail = (state: MomentState, detail: MomentDetail): Partial<MomentState> => ({
  ...applyMomentDetail(state, detail),
  moments: putMoment(state, detail.moment),
});
