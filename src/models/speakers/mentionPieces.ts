import {
  type SpeakerMentionIdentity,
  type SpeakerTextPiece,
  splitSpeakerMentions,
} from './speakerMentions.ts';

/**
 * Splits a text, so that the names of speakers are separate pieces. Returns undefined if the annotation doesn't belong
 * to the text.
 */
export function mentionPieces(
  text: string,
  annotation?: SpeakerMentionIdentity,
): SpeakerTextPiece[] | undefined {
  if (!annotation) return undefined;
  try {
    const names = new Map(Object.entries(annotation.names));
    const pieces = splitSpeakerMentions(annotation.text, annotation.mentions, names);
    return pieces.map((piece) => piece.text).join('') === text ? pieces : undefined;
  } catch {
    return undefined;
  }
}
