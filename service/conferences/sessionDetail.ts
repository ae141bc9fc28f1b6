/*
 * Builds the detail message for one session from the recording of a broadcast. The recording leads
 * to its run and its transcript, and the run leads to the document and its translations. Documents
 * and the transcript pass through the guests' filter before they enter the message.
 */
import type { MessageInitShape } from '@bufbuild/protobuf';
import {
  type SummarizeDocument,
  SummarizeDocumentSchema,
} from '#schema/agent/summary/v1/document_pb.ts';
import { MomentTranscriptSchema } from '#schema/agent/summary/v1/transcript_pb.ts';
import type { ConferenceBroadcast } from '#schema/vorlane/conference/v1/broadcast_pb.ts';
import {
  ConferenceSpeakerBindingOrigin,
  type ConferenceSessionDetailSchema,
} from '#schema/vorlane/conference/v1/session_detail_pb.ts';
import type { ConferenceSession } from '#schema/vorlane/conference/v1/session_pb.ts';
import type { Store } from '../store.ts';
import { forGuests } from '../summary/forGuests.ts';
import { translationKey } from '../summary/results.ts';
import { presentBroadcast, recordingOf } from './broadcasts.ts';

/** Everything that the audience sees of a session and of one of its broadcasts. */
export function detailOf(
  store: Store,
  session: ConferenceSession,
  broadcast: ConferenceBroadcast | undefined,
  languages: string[],
): MessageInitShape<typeof ConferenceSessionDetailSchema> {
  const recording = broadcast && recordingOf(store, broadcast);
  // Without a recording there is no run to follow, so the message has only the session and, if one
  // was given, the broadcast.
  if (!recording) return { session, broadcast: broadcast && presentBroadcast(store, broadcast) };
  const { uid, runId, momentId, bindings } = recording;
  const { runs, documents, transcripts } = store.shelves;
  const run = runs.find(uid, runId);
  const transcript = transcripts.find(uid, momentId);

  // The default covers a run that wasn't found: its document id is undefined then, and the lookup
  // still gets a string.
  function documentAt(key = ''): SummarizeDocument | undefined {
    const found = documents.find(uid, key);
    return found && forGuests(SummarizeDocumentSchema, found);
  }
  const document = documentAt(run?.documentId);

  function documentIn(language: string): SummarizeDocument[] {
    // The first output language of a run is the one its main document is written in. That document
    // is already loaded, and the other languages are stored under keys derived from its id.
    const isOriginal = language === run?.outputLanguages[0];
    const found = isOriginal
      ? document
      : documentAt(translationKey(run?.documentId ?? '', language));
    // A language without a document adds nothing to the list. If two languages are requested and
    // one is found, the message has one document.
    return found ? [{ ...found, language }] : [];
  }

  // During a live broadcast the minutes can't be there yet, so warn only once it has ended without
  // them.
  const isMissing = !broadcast.live && !broadcast.hasMinutes;
  return {
    session,
    broadcast: presentBroadcast(store, broadcast),
    document,
    documents: languages.flatMap(documentIn),
    availableLanguages: (document && run?.outputLanguages) ?? [],
    transcript: transcript && forGuests(MomentTranscriptSchema, transcript),
    speakerBindings: bindings.map((binding) => ({
      ...binding,
      origin: ConferenceSpeakerBindingOrigin.MANUAL,
    })),
    warnings: isMissing ? [{ code: 'VORLANE_INCLUDE_NOT_READY' }] : [],
  };
}
