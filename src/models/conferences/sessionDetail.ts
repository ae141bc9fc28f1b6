import { mapSummaryDocument } from '#models/summary/document.ts';
import type { SummaryDocument } from '#models/summary/records.ts';
import {
  type EditableTranscript,
  mapEditableTranscript,
} from '#models/transcripts/editableTranscript.ts';
import { enumWord, type WordOf } from '#schema/readers/enumWords.ts';
import {
  type ConferenceSpeakerBinding,
  ConferenceSpeakerBindingOrigin as ConferenceSpeakerBindingOriginEnum,
  type GetConferenceSessionResponse,
} from '#schema/vorlane/conference/v1/session_detail_pb.ts';
import { requirePart } from '#transport/calls/replyChecks.ts';
import { type ConferenceBroadcastRecord, parseConferenceBroadcast } from './broadcast.ts';
import { type ConferenceRecord, parseConferenceRecord } from './conference.ts';
import { type ConferenceSessionRecord, parseConferenceSession } from './session.ts';

/** Connects a speaker of the transcript with a speaker from the programme. */
export interface ConferenceSpeakerBindingRecord {
  transcript_speaker_id: string;
  speaker_id: string;
  origin: WordOf<typeof ConferenceSpeakerBindingOriginEnum>;
  /** The confidence of a match by voiceprint. */
  confidence?: number;
}

/** The data that the audience sees of a session and of one of its broadcasts. */
export interface ConferenceSessionDetailRecord {
  conference: ConferenceRecord;
  session: ConferenceSessionRecord;
  broadcast: ConferenceBroadcastRecord | null;
  /** The summary in its original language. */
  summary_document: SummaryDocument | null;
  /** The summary in the requested languages, as far as translations exist. */
  summary_documents: SummaryDocument[];
  available_languages: string[];
  transcript: EditableTranscript | null;
  /** Codes such as "VORLANE_INCLUDE_NOT_READY", which means that the results are still being prepared. */
  warnings: string[];
  speaker_bindings: ConferenceSpeakerBindingRecord[];
}

const parseBinding = (binding: ConferenceSpeakerBinding): ConferenceSpeakerBindingRecord => ({
  transcript_speaker_id: binding.transcriptSpeakerId,
  speaker_id: binding.speakerId,
  origin: enumWord(ConferenceSpeakerBindingOriginEnum, binding.origin) ?? 'manual',
  confidence: binding.confidence,
});

export function parseSessionDetail({
  detail,
  conference,
}: GetConferenceSessionResponse): ConferenceSessionDetailRecord {
  const session = requirePart(detail?.session, 'session');
  const { broadcast, document, documents, transcript, ...known } = detail!;
  return {
    conference: parseConferenceRecord(conference),
    session: parseConferenceSession(session),
    broadcast: broadcast ? parseConferenceBroadcast(broadcast) : null,
    summary_document: document ? mapSummaryDocument(document) : null,
    summary_documents: documents.map((translated) => mapSummaryDocument(translated)),
    available_languages: known.availableLanguages,
    transcript: transcript ? mapEditableTranscript(transcript) : null,
    warnings: known.warnings.map(({ code }) => code).filter(Boolean),
    speaker_bindings: known.speakerBindings.map(parseBinding),
  };
}
