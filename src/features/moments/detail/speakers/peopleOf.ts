import { summarySpeakerNames } from '#features/summary/card/summarySpeakerNames.ts';
import type { MomentDetail } from '#models/moments/momentDetail.ts';
import { defaultSpeakerLabel } from '../../transcript/speakerLabels.ts';
import { readableTranscript } from '../rules/content.ts';

/** Returns the names of the people in a moment: first the speakers of the transcript, then those of the summary. */
export function peopleOf(detail: MomentDetail): string[] {
  const { summary_document } = detail;
  const speakers = (readableTranscript(detail)?.segments ?? []).flatMap(
    (segment) => defaultSpeakerLabel(segment)?.text ?? [],
  );
  return [...new Set(speakers), ...(summary_document ? summarySpeakerNames(summary_document) : [])];
}
