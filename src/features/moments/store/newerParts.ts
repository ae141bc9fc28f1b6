import type { Moment } from '#models/moments/moment.ts';
import type { MomentDetail } from '#models/moments/momentDetail.ts';
import { attachTranscript } from '#models/transcripts/withMomentTranscript.ts';
import { keepFresherRecording } from './keepFresherRecording.ts';
import type { MomentState } from './state.ts';

/** Keeps the known title and folder if the response is older. */
function keepNewerName(moment: Moment, { title, knowledge, updated_at }: Moment): Moment {
  const isOlder = updated_at && moment.updated_at && moment.updated_at < updated_at;
  return isOlder ? { ...moment, title, knowledge, updated_at } : moment;
}

function keepNewerTranscriptRevision(moment: Moment, known: Moment): Moment {
  if (known.transcript_revision <= moment.transcript_revision) return moment;
  const { transcript_revision, transcript_user_edited } = known;
  return { ...moment, transcript_revision, transcript_user_edited };
}

/**
 * Keeps the preview from the live transcription until the moment has a summary, because the service doesn't store the
 * preview.
 */
function keepPreview(moment: Moment, { transcript_preview }: Moment): Moment {
  if (!transcript_preview || moment.transcript_preview || moment.summary?.trim()) return moment;
  return { ...moment, transcript_preview };
}

function keepNewerMoment(moment: Moment, shown?: Moment): Moment {
  if (!shown) return moment;
  return keepPreview(keepNewerTranscriptRevision(keepNewerName(moment, shown), shown), shown);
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

function keepNewerTranscript(next: MomentDetail, shown: MomentDetail): MomentDetail {
  const [transcript, old] = [next.editable_transcript, shown.editable_transcript];
  const newest = old && old.revision > (transcript?.revision ?? 0) ? old : transcript;
  const { transcript_beginning = shown.transcript_beginning } = next;
  const detail = { ...next, transcript_beginning };
  return newest === undefined ? detail : attachTranscript(detail, newest);
}

function keepNewerDetail(next: MomentDetail, shown: MomentDetail, known?: Moment): MomentDetail {
  const detail = keepNewerSummary(keepFresherRecording(next, shown), shown);
  return keepNewerTranscript({ ...detail, moment: keepNewerMoment(detail.moment, known) }, shown);
}

/**
 * Returns the next state, but keeps those parts of the moments that are newer in the state before. Responses can arrive
 * in the wrong order, and the list and the open moment load separately.
 */
export function keepNewerParts(next: MomentState, before: MomentState): MomentState {
  const { moments, currentDetail } = next;
  const shown = before.currentDetail;
  const hasNewRows = moments !== before.moments;
  const hasNewDetail = currentDetail !== shown;
  if (!hasNewRows && !hasNewDetail) return next;
  const newest = new Map(before.moments.map((moment) => [moment.id, moment]));
  if (shown)
    newest.set(shown.moment.id, keepNewerMoment(shown.moment, newest.get(shown.moment.id)));

  const kept = { ...next };
  if (hasNewRows)
    kept.moments = moments.map((moment) => keepNewerMoment(moment, newest.get(moment.id)));
  if (hasNewDetail && currentDetail && shown?.moment.id === currentDetail.moment.id)
    kept.currentDetail = keepNewerDetail(currentDetail, shown, newest.get(shown.moment.id));
  return kept;
}
