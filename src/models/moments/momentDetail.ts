import { parseLiveSummarySnapshot } from '#models/liveSummary/messages.ts';
import type { LiveSummaryModel } from '#models/liveSummary/model.ts';
import { mapSummaryDocument } from '#models/summary/document.ts';
import type { SummaryDocument } from '#models/summary/records.ts';
import {
  type EditableTranscript,
  mapEditableTranscript,
} from '#models/transcripts/editableTranscript.ts';
import {
  parseTranscriptArtifact,
  type TranscriptArtifact,
} from '#models/transcripts/transcriptArtifact.ts';
import type { GetMomentResponse } from '#schema/vorlane/moment/v1/detail_pb.ts';
import { requirePart } from '#transport/calls/replyChecks.ts';
import { mapServiceWarnings, type MomentWarning } from '#transport/failures/errorDetail.ts';
import type { HttpResponse } from '#transport/http/httpRequest.ts';
import { type Moment, type MomentSource, parseMoment, parseMomentSource } from './moment.ts';
import { type MomentRecording, parseMomentRecording } from './recording.ts';

/** A moment with the parts that were requested. */
export interface MomentDetail {
  moment: Moment;
  sources: MomentSource[];
  summary_document: SummaryDocument | null;
  /** The translations of the summary. */
  summary_documents: SummaryDocument[];
  transcript_text: string | null;
  /** Null if the moment has no transcript. Undefined until the transcript has loaded. */
  editable_transcript?: EditableTranscript | null;
  /** The first page of a long transcript, which the user can read while the rest is loading. */
  transcript_beginning?: EditableTranscript;
  transcript_load_failed?: boolean;
  /**
   * A decimal number that increases when a speaker gets another name. Undefined if the speaker map was not requested.
   */
  speaker_map_revision?: string;
  live_summary_markdown: string | null;
  live_summary_snapshot: LiveSummaryModel | null;
  recording?: MomentRecording;
  /** The reasons why parts are missing. */
  warnings: MomentWarning[];
}

const inlineText = (artifact?: TranscriptArtifact): string | null =>
  artifact && 'text' in artifact ? artifact.text : null;

/** Reads a moment. Also returns the files of its texts, because the caller may have to download them. */
export function parseMomentDetailResponse(
  reply: GetMomentResponse,
  response: Pick<HttpResponse, 'headers'>,
): {
  detail: MomentDetail;
  transcript?: TranscriptArtifact;
  liveSummary?: TranscriptArtifact;
} {
  const { document, editableTranscript, recording, speakerMap } = reply;
  const moment = parseMoment(requirePart(reply.detail?.moment, 'moment'));
  const transcript = parseTranscriptArtifact(reply.transcript);
  const liveSummary = parseTranscriptArtifact(reply.liveSummary);
  const snapshot =
    reply.liveSummarySnapshot &&
    parseLiveSummarySnapshot(reply.liveSummarySnapshot, {
      speakerMap,
      runId: moment.summary_run_id,
    });
  const detail = {
    moment,
    sources: reply.detail!.sources.map(parseMomentSource),
    summary_document: document ? mapSummaryDocument(document, speakerMap) : null,
    summary_documents: reply.documents.map((each) => mapSummaryDocument(each, speakerMap)),
    transcript_text: inlineText(transcript),
    editable_transcript: editableTranscript
      ? mapEditableTranscript(editableTranscript, speakerMap)
      : null,
    speaker_map_revision: speakerMap && String(speakerMap.revision),
    live_summary_markdown: snapshot?.markdown || inlineText(liveSummary),
    live_summary_snapshot: snapshot ?? null,
    recording: recording && parseMomentRecording(recording, response),
    warnings: mapServiceWarnings(reply.warnings),
  };
  return { detail, transcript, liveSummary };
}
