import type { MessageInitShape } from '@bufbuild/protobuf';
import type { SummarizeDocument } from '#schema/agent/summary/v1/document_pb.ts';
import type { ConferenceBroadcast } from '#schema/vorlane/conference/v1/broadcast_pb.ts';
import {
  ConferenceSpeakerBindingOrigin,
  type ConferenceSessionDetailSchema,
} from '#schema/vorlane/conference/v1/session_detail_pb.ts';
import type { ConferenceSession } from '#schema/vorlane/conference/v1/session_pb.ts';
import type { Store } from '../store.ts';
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
  if (!recording) return { session, broadcast: broadcast && presentBroadcast(store, broadcast) };
  const { uid, runId, momentId, bindings } = recording;
  const { runs, documents, transcripts } = store.shelves;
  const run = runs.find(uid, runId);
  const document = run && documents.find(uid, run.documentId);

  function documentIn(language: string): SummarizeDocument[] {
    const isOriginal = language === run?.outputLanguages[0];
    const key = isOriginal ? run.documentId : translationKey(run?.documentId ?? '', language);
    const found = documents.find(uid, key);
    return found ? [{ ...found, language }] : [];
  }

  const isMissing = !broadcast.live && !broadcast.hasMinutes;
  return {
    session,
    broadcast: presentBroadcast(store, broadcast),
    document,
    documents: languages.flatMap(documentIn),
    availableLanguages: document ? run.outputLanguages : [],
    transcript: transcripts.find(uid, momentId),
    speakerBindings: bindings.map((binding) => ({
      ...binding,
      origin: ConferenceSpeakerBindingOrigin.MANUAL,
    })),
    warnings: isMissing ? [{ code: 'VORLANE_INCLUDE_NOT_READY' }] : [],
  };
}
