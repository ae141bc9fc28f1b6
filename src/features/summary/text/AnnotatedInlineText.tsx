/*
 * Turns a text and its annotation into plain pieces and speaker chips. Without runs, the text
 * stays whole and only its speaker labels are replaced.
 */
import type { SpeakerMentionIdentity } from '#models/speakers/speakerMentions.ts';
import { replaceSpeakerLabels } from '#ui/environment/speakerLabel.ts';
import { mentionRuns } from './mentionRuns.ts';
import { SpeakerMentionChip } from './SpeakerMentionChip.tsx';

interface AnnotatedInlineTextProps {
  text: string;
  annotation?: SpeakerMentionIdentity;
}

/** Shows plain text, and highlights the speakers mentioned in it. */
export function AnnotatedInlineText({ text, annotation }: AnnotatedInlineTextProps) {
  const runs = mentionRuns(text, annotation);
  if (!runs) return replaceSpeakerLabels(text);
  // Runs without a speaker stay bare strings. Chips are keyed by position, as the same speaker can
  // occur several times.
  return runs.map(({ text: words, ...ids }, index) =>
    ids.speakerId ? (
      <SpeakerMentionChip key={index} name={words} runId={annotation?.runId} {...ids} />
    ) : (
      words
    ),
  );
}
