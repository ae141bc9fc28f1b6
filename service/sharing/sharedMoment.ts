import type { MessageInitShape } from '@bufbuild/protobuf';
import {
  type SummarizeDocument,
  SummarizeDocumentSchema,
} from '#schema/agent/summary/v1/document_pb.ts';
import type { RunSpeakerMap } from '#schema/agent/summary/v1/speaker_map_pb.ts';
import { SharedRecordingState } from '#schema/vorlane/sharing/v1/live_pb.ts';
import { ShareContentMode } from '#schema/vorlane/sharing/v1/share_link_pb.ts';
import type { GetShareResponseSchema } from '#schema/vorlane/sharing/v1/shared_content_pb.ts';
import type { Store } from '../store.ts';
import { executiveBrief } from '../summary/brief.ts';
import { redactForGuests } from '../summary/redactForGuests.ts';
import { speakerIn } from '../summary/nameSpeakers.ts';
import { hasRecording, type OpenLink } from './links.ts';
import { heardUntilNow, recordingStateOf } from './liveShare.ts';
import { sharedTranscript } from './sharedTranscript.ts';

interface NamedSpeaker {
  speakerId?: string;
  sourceSpeakerId?: string;
  displayName?: string;
}

/** The summary with the names that its speakers were given since. */
const forVisitors = (document: SummarizeDocument, map?: RunSpeakerMap) =>
  redactForGuests(SummarizeDocumentSchema, document, (value) => {
    const named = value as NamedSpeaker | null;
    if (!map || !named?.displayName) return value;
    const known = speakerIn(map, named.sourceSpeakerId || named.speakerId);
    if (!known) return value;
    return { ...named, speakerId: known.speakerId, displayName: known.displayName };
  });

/** The moment with its summary, its transcript and its notes. */
function finished(store: Store, link: OpenLink) {
  const { collections } = store;
  const { uid, share, detail } = link;
  const { id, title, type, durationSec, summary, occurredAt, summaryRunId } = detail.moment!;
  const run = collections.runs.find(uid, summaryRunId);
  const document = collections.documents.find(uid, run?.documentId ?? '');
  const transcript = collections.transcripts.find(uid, id);
  const sources = detail.sources.map((source) => ({
    type: source.type,
    text: source.text,
    mimeType: source.mimeType,
    sizeBytes: source.sizeBytes,
  }));
  return {
    moment: { id, title, type, durationSec, summary, occurredAt, sources },
    document: document && forVisitors(document, collections.speakerMaps.find(uid, summaryRunId)),
    executiveBrief: run && document && executiveBrief(run, document, title),
    transcript: transcript && sharedTranscript(transcript.segments),
    recordingAvailable: share.includeRecording && hasRecording(store, link),
  };
}

/** A recording that still runs, or is not summed up yet. */
function underWay(store: Store, link: OpenLink) {
  const { id, title, type, occurredAt } = link.detail.moment!;
  const live = { state: recordingStateOf(store, link), ...heardUntilNow(store, link) };
  return { moment: { id, title, type, occurredAt }, live };
}

/** All that a link shows, and nothing else. */
export function contentOf(
  store: Store,
  link: OpenLink,
): MessageInitShape<typeof GetShareResponseSchema> {
  const isFollowed = link.share.contentMode === ShareContentMode.FOLLOW_RECORDING;
  if (!isFollowed) return finished(store, link);
  const state = recordingStateOf(store, link);
  if (state !== SharedRecordingState.COMPLETED) return underWay(store, link);
  return { ...finished(store, link), live: { state } };
}
