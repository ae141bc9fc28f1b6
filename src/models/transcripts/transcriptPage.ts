/*
 * Converts a reply with one page of a transcript, telling a moment without a transcript (null)
 * from one whose transcript has no segments left.
 */
import type { GetMomentTranscriptResponse } from '#schema/vorlane/moment/v1/transcript_pb.ts';
import { requirePart } from '#transport/calls/replyChecks.ts';
import { mapServiceWarnings, type MomentWarning } from '#transport/failures/errorDetail.ts';
import { type EditableTranscript, mapEditableTranscript } from './editableTranscript.ts';

export interface TranscriptPage {
  transcript: EditableTranscript | null;
  next_page_token?: string;
  warnings: MomentWarning[];
}

export function parseTranscriptPage({
  transcript,
  pageInfo,
  warnings,
}: GetMomentTranscriptResponse): TranscriptPage {
  const token = pageInfo?.nextPageToken;
  // A reply that promises more pages needs a token, as the next page could not be requested
  // without it.
  if (pageInfo?.hasMore) requirePart(token, 'transcript page_info.next_page_token');
  // Revision 0 without segments counts as no transcript; revision 3 without segments is still
  // mapped.
  const isEmpty = !transcript || (transcript.revision === 0n && transcript.segments.length === 0);
  return {
    transcript: isEmpty ? null : mapEditableTranscript(transcript),
    next_page_token: token || undefined,
    warnings: mapServiceWarnings(warnings),
  };
}
