import { mentionPieces } from '#models/speakers/mentionPieces.ts';
import type { SpeakerMentionIdentity, SpeakerTextPiece } from '#models/speakers/speakerMentions.ts';

/** A text in pieces for the screen: a mention is marked by its look there, and needs no at sign before it. */
export const mentionRuns = (
  text: string,
  annotation?: SpeakerMentionIdentity,
): SpeakerTextPiece[] | undefined =>
  mentionPieces(text, annotation)?.map((piece, index, pieces) =>
    !piece.speakerId && pieces[index + 1]?.speakerId
      ? { ...piece, text: piece.text.replace(/@$/, '') }
      : piece,
  );
