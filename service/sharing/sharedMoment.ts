/*
 * Puts together the content that a guest gets for an opened link. `contentOf` chooses the form: a
 * link that follows a recording shows live content until the state is `COMPLETED`, then the
 * finished moment with that state, while other links get the finished form at once. The finished
 * form reads the stored run, document and transcript at each visit, so later corrections and names
 * show up in links that already exist.
 */
import type { MessageInitShape } from '@bufbuild/protobuf';
import { nameOfMoment } from '#models/moments/momentTitle.ts';
import type { TranscriptSegment } from '#schema/agent/summary/v1/transcript_pb.ts';
import { SourceType } from '#schema/vorlane/moment/v1/asset_pb.ts';
import type { MomentSourceMessage } from '#schema/vorlane/moment/v1/moment_pb.ts';
import { SharedRecordingState } from '#schema/vorlane/sharing/v1/live_pb.ts';
import { ShareContentMode } from '#schema/vorlane/sharing/v1/share_link_pb.ts';
import type { GetShareResponseSchema } from '#schema/vorlane/sharing/v1/shared_content_pb.ts';
import { documentIdOf, runIdOf } from '../collections.ts';
import { writtenLines } from '../moments/transcribeMoment.ts';
import type { Store } from '../store.ts';
import { executiveBrief } from '../summary/brief.ts';
import { withCorrections } from '../summary/results.ts';
import { summaryForGuests } from '../summary/summaryForGuests.ts';
import { hasRecording, type OpenLink } from './links.ts';
import { liveContentOf, recordingStateOf } from './liveShare.ts';
import { sharedTranscript } from './sharedTranscript.ts';

/**
 * Returns the lines of a transcript. An unedited note becomes a single line, because separate lines would break its
 * tables and lists.
 */
function segmentsIn(segments: TranscriptSegment[], sources: MomentSourceMessage[]) {
  const lines = writtenLines(sources);
  // One changed, added or removed line is enough to count as edited, and then the segments are
  // returned as they are.
  const isAsWritten =
    lines.length === segments.length && segments.every(({ text }, index) => text === lines[index]);
  if (!isAsWritten) return segments;
  const notes = sources.filter(({ type, text }) => type === SourceType.TEXT && text.trim());
  // Notes `A` and `B` become `A`, an empty line and `B`.
  const text = notes.map((note) => note.text).join('\n\n');
  // The single line keeps the id and the times of the first segment. An empty transcript stays
  // empty, because there is no first segment to copy.
  return segments.slice(0, 1).map((first) => ({ ...first, text }));
}

/** Returns a finished moment with its summary, transcript and notes. */
function finished(store: Store, link: OpenLink) {
  const { collections } = store;
  const { uid, share, detail } = link;
  const { id, title, type, durationSec, summary, occurredAt } = detail.moment!;
  const run = collections.runs.find(uid, runIdOf(id));
  const written = collections.documents.find(uid, documentIdOf(id));
  const transcript = collections.transcripts.find(uid, id);
  // Without a document this stays undefined, and so does the brief below. Corrections go in before
  // the text is prepared for guests, so that they see the corrected sections.
  const document =
    written &&
    summaryForGuests(withCorrections(collections, uid, written), {
      title: nameOfMoment(title, written.title),
      segments: transcript?.segments ?? [],
      speakers: collections.speakerMaps.find(uid, runIdOf(id)),
    });
  // Copies only these four fields, so that nothing else in a source reaches guests.
  const sources = detail.sources.map((source) => ({
    type: source.type,
    // The transcript contains the corrected text of the note, so leave out the original.
    text: transcript && source.type === SourceType.TEXT ? '' : source.text,
    mimeType: source.mimeType,
    sizeBytes: source.sizeBytes,
  }));
  return {
    moment: { id, title, type, durationSec, summary, occurredAt, sources },
    document,
    executiveBrief: run && document && executiveBrief(run, document),
    transcript: transcript && sharedTranscript(segmentsIn(transcript.segments, detail.sources)),
    recordingAvailable: share.includeRecording && hasRecording(store, link),
  };
}

/** Returns a moment that is still being recorded, or has no summary yet. */
function underWay(store: Store, link: OpenLink) {
  // Leaves out the duration, summary and sources that the finished form has.
  const { id, title, type, occurredAt } = link.detail.moment!;
  const live = { state: recordingStateOf(store, link), ...liveContentOf(store, link) };
  return { moment: { id, title, type, occurredAt }, live };
}

/** Returns everything that a guest can see through the link. */
export function contentOf(
  store: Store,
  link: OpenLink,
): MessageInitShape<typeof GetShareResponseSchema> {
  const isFollowed = link.share.contentMode === ShareContentMode.FOLLOW_RECORDING;
  if (!isFollowed) return finished(store, link);
  const state = recordingStateOf(store, link);
  if (state !== SharedRecordingState.COMPLETED) return underWay(store, link);
  // Only the state is added here, because the transcript and summary now come from what is stored.
  return { ...finished(store, link), live: { state } };
}
