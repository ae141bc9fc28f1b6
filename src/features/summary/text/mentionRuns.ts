import {
  type SpeakerMentionIdentity,
  type SpeakerTextPiece,
  splitSpeakerMentions,
} from '#features/speakers/speakerMentions.ts';

/** A text in pieces, of which some name a speaker. Nothing when the annotation does not belong to the text. */
export function mentionRuns(
  text: string,
  annotation?: SpeakerMentionIdentity,
): SpeakerTextPiece[] | undefined {
  if (!annotation) return undefined;
  try {
    const names = new Map(Object.entries(annotation.names));
    const runs = splitSpeakerMentions(annotation.text, annotation.mentions, names);
    if (runs.map((run) => run.text).join('') !== text) return undefined;
    // A mention is marked by its look, and needs no at sign before it.
    return runs.map((run, index) =>
      !run.speakerId && runs[index + 1]?.speakerId
        ? { ...run, text: run.text.replace(/@$/, '') }
        : run,
    );
  } catch {
    return undefined;
  }
}
