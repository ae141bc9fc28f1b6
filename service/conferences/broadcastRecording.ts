import type { ConferenceBroadcast } from '#schema/vorlane/conference/v1/broadcast_pb.ts';
import type { Store } from '../store.ts';
import { endPicture } from './liveMedia.ts';
import { forgetVideos, indexOfFilmedStretch, type ReplayFile } from './sentVideos.ts';
import { airedOf, type Stretch, wordsOf } from './airedStretches.ts';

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

export const nothingRecorded: BroadcastRecording = { stretches: [], bindings: [], replay: {} };

const recordingsOf = ({ state }: Store) => state.table<BroadcastRecording>('broadcast_recording');

export const broadcastRecordingOf = (
  store: Store,
  { broadcastId }: Pick<ConferenceBroadcast, 'broadcastId'>,
) => recordingsOf(store).get(broadcastId);

export const putRecording = (store: Store, broadcastId: bigint, recording: BroadcastRecording) =>
  recordingsOf(store).put(broadcastId, recording);

export const deleteBroadcastRecording = (store: Store, { broadcastId }: ConferenceBroadcast) =>
  recordingsOf(store).delete(broadcastId);

export function forgetBroadcast(store: Store, uid: number, broadcast: ConferenceBroadcast) {
  const { broadcastId } = broadcast;
  deleteBroadcastRecording(store, broadcast);
  forgetVideos(store, { broadcastId });
  endPicture(store, broadcast);
  store.collections.broadcasts.delete(uid, broadcastId);
}

/** Whether a stretch was recorded by the user and, if `momentId` is given, is stored as that moment. */
export const isOf =
  (uid: number, momentId?: bigint | string) =>
  (stretch: Stretch): boolean =>
    stretch.uid === uid && (momentId === undefined || stretch.momentId === String(momentId));

/**
 * Returns the broadcasts in which a moment of the user was on the air. Without `momentId`, any of the user's moments
 * counts.
 */
export const broadcastsWith = (store: Store, uid: number, momentId?: bigint) =>
  store.collections.broadcasts
    .all()
    .map(({ item }) => item)
    .filter((each) => broadcastRecordingOf(store, each)?.stretches.some(isOf(uid, momentId)));

/**
 * Deletes the videos that were filmed during a recording. Called when the recording is deleted, because the videos
 * contain its sound.
 */
export function forgetFilmed(
  store: Store,
  broadcasts: ConferenceBroadcast[],
  uid: number,
  momentId: bigint,
) {
  for (const broadcast of broadcasts) {
    const stretches = airedOf(store, broadcastRecordingOf(store, broadcast)!.stretches);
    forgetVideos(store, broadcast, (filmed) => {
      const stretch = stretches[indexOfFilmedStretch(stretches, filmed)];
      return stretch !== undefined && isOf(uid, momentId)(stretch);
    });
  }
}

/** Returns all lines that were spoken in a broadcast so far. */
export const linesOf = (store: Store, broadcast: Pick<ConferenceBroadcast, 'broadcastId'>) =>
  airedOf(store, broadcastRecordingOf(store, broadcast)?.stretches ?? []).flatMap((aired) =>
    wordsOf(store, aired),
  );
