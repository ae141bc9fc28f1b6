import type { ConferenceBroadcast } from '#schema/vorlane/conference/v1/broadcast_pb.ts';
import type { Store } from '../store.ts';

/** A recording that is or was on the air in a broadcast. */
export interface Stretch {
  uid: number;
  /** While the broadcast is live, the audience gets the events of this run. */
  runId: string;
  /** The key of the stored transcript. */
  momentId: string;
  /** Set when the recording may be longer than its public part. */
  left?: AirEnd;
}

/** The end of the public part of a recording. */
interface AirEnd {
  /** In milliseconds since the epoch. */
  atMs: number;
  /**
   * How much of the recording had reached the service at `atMs`, in milliseconds. Undefined if the recording was added
   * only later.
   */
  arrivedMs?: number;
  /** The number of the last public event. */
  events: number;
}

/** A file of a replay. `key` is its key in the object store. */
export interface ReplayFile {
  key: string;
  durationMs: number;
}

export interface SpeakerKnowledge {
  speakerId: string;
  externalId: string;
  title: string;
  url: string;
  excerpt: string;
  publishedAt: string;
}

/** The recordings that make up a broadcast, and what the service knows about its speakers. */
export interface BroadcastRecording {
  /** The recordings in the order in which they were on the air. The last recording may still be on the air. */
  stretches: Stretch[];
  /** Links speakers in the transcript to speakers in the session's programme. */
  bindings: { transcriptSpeakerId: string; speakerId: string }[];
  replay: Partial<Record<'audio' | 'video', ReplayFile[]>>;
  /** What the speakers have said on other occasions. The chat quotes it. */
  knowledge?: SpeakerKnowledge[];
  /**
   * Set when the broadcast was created by adding a recording to the session. The broadcast ends together with the
   * recording.
   */
  isOnlyRecorded?: boolean;
  /**
   * Set when a finished recording was added during another, live broadcast. Guests still get the live broadcast by
   * default, even after its end.
   */
  isEarlier?: boolean;
  /**
   * Set when the broadcast has ended as a rehearsal: the time at which somebody last spoke in it, in milliseconds since
   * the epoch. If nobody spoke, this is the time at which it began.
   */
  rehearsedUntil?: number;
}

export type BroadcastRef = Pick<ConferenceBroadcast, 'broadcastId'>;

export const nothingRecorded: BroadcastRecording = { stretches: [], bindings: [], replay: {} };

const recordingsOf = ({ state }: Store) => state.table<BroadcastRecording>('broadcast_recording');

export const broadcastRecordingOf = (store: Store, { broadcastId }: BroadcastRef) =>
  recordingsOf(store).get(broadcastId);

export const stretchesOf = (store: Store, broadcast: BroadcastRef): Stretch[] =>
  broadcastRecordingOf(store, broadcast)?.stretches ?? [];

export const putRecording = (store: Store, broadcastId: bigint, recording: BroadcastRecording) =>
  recordingsOf(store).put(broadcastId, recording);

export const deleteBroadcastRecording = (store: Store, { broadcastId }: ConferenceBroadcast) =>
  recordingsOf(store).delete(broadcastId);

/** Returns a function that tells whether a part of a broadcast was recorded as this moment. */
export const isRecordingOf =
  (momentId: bigint) =>
  (stretch: Stretch): boolean =>
    stretch.momentId === String(momentId);

/** Returns the broadcasts in which a moment was on the air. */
export const broadcastsWith = (store: Store, momentId: bigint) =>
  store.collections.broadcasts
    .all()
    .map(({ item }) => item)
    .filter((each) => stretchesOf(store, each).some(isRecordingOf(momentId)));
