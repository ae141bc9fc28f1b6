import {
  type SpeakerMentionIdentity,
  type SpeakerTextPiece,
  splitSpeakerMentions,
} from './speakerMentions.ts';

/** A text in pieces, of which some name a speaker. Nothing when the annotation does not belong to the text. */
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
