import { summarySpeakerNames } from '#features/summary/card/summarySpeakerNames.ts';
import type { MomentDetail } from '../momentDetail.ts';
import { defaultSpeakerLabel } from '../transcript/speakerLabels.ts';

/** The names under which people appear in a moment: first those of the transcript, then those of the summary. */
export function peopleOf(detail: MomentDetail): string[] {
  const { summary_document, editable_transcript = detail.transcript_beginning } = detail;
  const speakers = (editable_transcript?.segments ?? []).flatMap(
    (segment) => defaultSpeakerLabel(segment)?.text ?? [],
  );
  return [...new Set(speakers), ...(summary_document ? summarySpeakerNames(summary_document) : [])];
}
