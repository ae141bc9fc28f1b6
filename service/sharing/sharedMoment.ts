import type { MessageInitShape } from '@bufbuild/protobuf';
import type { TranscriptSegment } from '#schema/agent/summary/v1/transcript_pb.ts';
import { SourceType } from '#schema/vorlane/moment/v1/asset_pb.ts';
import type { MomentSourceMessage } from '#schema/vorlane/moment/v1/moment_pb.ts';
import { nameOfMoment } from '#models/moments/momentTitle.ts';
import { SharedRecordingState } from '#schema/vorlane/sharing/v1/live_pb.ts';
import { ShareContentMode } from '#schema/vorlane/sharing/v1/share_link_pb.ts';
import type { GetShareResponseSchema } from '#schema/vorlane/sharing/v1/shared_content_pb.ts';
import { writtenLines } from '../moments/transcribeMoment.ts';
import type { Store } from '../store.ts';
import { executiveBrief } from '../summary/brief.ts';
import { reviewed } from '../summary/results.ts';
import { summaryForGuests } from '../summary/summaryForGuests.ts';
import { hasRecording, type OpenLink } from './links.ts';
import { heardUntilNow, recordingStateOf } from './liveShare.ts';
import { sharedTranscript } from './sharedTranscript.ts';

/** What was said. A note that nobody has changed comes as it was written: its lines alone make no table and no list. */
function toldIn(segments: TranscriptSegment[], sources: MomentSourceMessage[]) {
  const lines = writtenLines(sources);
  const isAsWritten =
    lines.length === segments.length && segments.every(({ text }, place) => text === lines[place]);
  if (!isAsWritten) return segments;
  const notes = sources.filter(({ type, text }) => type === SourceType.TEXT && text.trim());
  const text = notes.map((note) => note.text).join('\n\n');
  return segments.slice(0, 1).map((first) => ({ ...first, text }));
}

/** The moment with its summary, its transcript and its notes. */
function finished(store: Store, link: OpenLink) {
  const { collections } = store;
  const { uid, share, detail } = link;
  const { id, title, type, durationSec, summary, occurredAt, summaryRunId } = detail.moment!;
  const run = collections.runs.find(uid, summaryRunId);
  const written = collections.documents.find(uid, run?.documentId ?? '');
  const transcript = collections.transcripts.find(uid, id);
  const document =
    written &&
    summaryForGuests(reviewed(collections, uid, written), {
      title: nameOfMoment(title, written.title),
      segments: transcript?.segments ?? [],
      speakers: collections.speakerMaps.find(uid, summaryRunId),
    });
  const sources = detail.sources.map((source) => ({
    type: source.type,
    // The transcript tells a note as it was corrected since.
    text: transcript && source.type === SourceType.TEXT ? '' : source.text,
    mimeType: source.mimeType,
    sizeBytes: source.sizeBytes,
  }));
  return {
    moment: { id, title, type, durationSec, summary, occurredAt, sources },
    document,
    executiveBrief: run && document && executiveBrief(run, document),
    transcript: transcript && sharedTranscript(toldIn(transcript.segments, detail.sources)),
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
