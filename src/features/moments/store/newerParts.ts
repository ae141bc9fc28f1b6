import type { MomentDetail } from '#models/moments/momentDetail.ts';
import type { Moment } from '#models/moments/moment.ts';
import { attachTranscript } from '#models/transcripts/withMomentTranscript.ts';
import type { MomentState } from './state.ts';

/** Keeps the known title and folder if the response is older. */
function withNewerName(moment: Moment, { title, knowledge, updated_at }: Moment): Moment {
  const isOlder = updated_at && moment.updated_at && moment.updated_at < updated_at;
  return isOlder ? { ...moment, title, knowledge, updated_at } : moment;
}

function withNewerTranscript(moment: Moment, known: Moment): Moment {
  if (known.transcript_revision <= moment.transcript_revision) return moment;
  const { transcript_revision, transcript_user_edited } = known;
  return { ...moment, transcript_revision, transcript_user_edited };
}

const withNewerParts = (moment: Moment, known?: Moment): Moment =>
  known ? withNewerTranscript(withNewerName(moment, known), known) : moment;

function withShownTranscript(detail: MomentDetail, shown: MomentDetail, known?: Moment) {
  const [next, old] = [detail.editable_transcript, shown.editable_transcript];
  const transcript = old && old.revision > (next?.revision ?? 0) ? old : next;
  const kept = { ...detail, moment: withNewerParts(detail.moment, known) };
  return transcript === undefined ? kept : attachTranscript(kept, transcript);
}

/**
 * Replaces outdated titles and transcripts in the next state by those from the state before, because responses can
 * arrive in the wrong order.
 */
export function keepNewerParts(next: MomentState, before: MomentState): MomentState {
  const { moments, currentDetail } = next;
  const shown = before.currentDetail;
  const hasNewRows = moments !== before.moments;
  const hasNewDetail = currentDetail !== shown;
  if (!hasNewRows && !hasNewDetail) return next;
  const newest = new Map(before.moments.map((moment) => [moment.id, moment]));
  if (shown) newest.set(shown.moment.id, withNewerParts(shown.moment, newest.get(shown.moment.id)));

  const kept = { ...next };
  if (hasNewRows)
    kept.moments = moments.map((moment) => withNewerParts(moment, newest.get(moment.id)));
  if (hasNewDetail && currentDetail && shown?.moment.id === currentDetail.moment.id)
    kept.currentDetail = withShownTranscript(currentDetail, shown, newest.get(shown.moment.id));
  return kept;
}
