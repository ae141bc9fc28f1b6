import { mentionPieces } from '#models/speakers/mentionPieces.ts';
import type { SpeakerMentionIdentity, SpeakerTextPiece } from '#models/speakers/speakerMentions.ts';

/**
 * Splits a text into mentions of speakers and the text between them. Mentions are highlighted, so an "@" before them is
 * removed.
 */
export const mentionRuns = (
  text: string,
  annotation?: SpeakerMentionIdentity,
): SpeakerTextPiece[] | undefined =>
  mentionPieces(text, annotation)?.map((piece, index, pieces) =>
    !piece.speakerId && pieces[index + 1]?.speakerId
      ? { ...piece, text: piece.text.replace(/@$/, '') }
      : piece,
  );
