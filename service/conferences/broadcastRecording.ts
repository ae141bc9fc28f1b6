import type { ConferenceBroadcast } from '#schema/vorlane/conference/v1/broadcast_pb.ts';
import { HttpError } from '../core/httpError.ts';
import { isStillRecording } from '../moments/playback.ts';
import type { Store } from '../store.ts';
import { endPicture } from './liveMedia.ts';
import { forgetVideos, indexOfFilmedPart, type ReplayFile } from './sentVideos.ts';
import { airedOf, wordsOf } from './airedParts.ts';
import { endOnAir, leaveAir, type OnAirPart } from './leaveAir.ts';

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
  stretches: OnAirPart[];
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
  /** When the rehearsal ended, in milliseconds since the epoch. Undefined if the broadcast was not a rehearsal. */
  rehearsedUntil?: number;
}

const nothingRecorded: BroadcastRecording = { stretches: [], bindings: [], replay: {} };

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

const isOf =
  (uid: number, momentId?: bigint) =>
  (part: OnAirPart): boolean =>
    part.uid === uid && (momentId === undefined || part.momentId === String(momentId));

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
    const deleted = stretches.findIndex(isOf(uid, momentId));
    forgetVideos(store, broadcast, (filmed) => indexOfFilmedPart(stretches, filmed) === deleted);
  }
}

/** Takes the current recording off the air. What its device records from now on is private. */
export function takeOffAir(
  store: Store,
  broadcast: Pick<ConferenceBroadcast, 'broadcastId'>,
  about: Pick<BroadcastRecording, 'rehearsedUntil'> = {},
) {
  const recording = broadcastRecordingOf(store, broadcast) ?? nothingRecorded;
  const stretches = recording.stretches.map((part) => leaveAir(store, part));
  putRecording(store, broadcast.broadcastId, { ...recording, ...about, stretches });
}

/**
 * The longest interruption after which a sender goes back on the air. During a longer interruption, the user may have
 * said something private.
 */
const longestAbsenceMs = 60_000;

/** Puts a sender back on the air after a short interruption. The sound from the interruption becomes public, too. */
export function putBackOnAir(store: Store, broadcast: ConferenceBroadcast, uid: number) {
  const recording = broadcastRecordingOf(store, broadcast);
  const latest = recording?.stretches.at(-1);
  const isLeft = latest?.left && latest.uid === uid && isStillRecording(store, uid, latest.runId);
  if (!isLeft || broadcast.endedAt) return;
  if (Date.now() - latest.left!.atMs > longestAbsenceMs)
    throw new HttpError(
      409,
      'CONFERENCE_RECORDING_PRIVATE',
      'The recording has continued in private',
    );
  const stretches = recording!.stretches.with(-1, { ...latest, left: undefined });
  putRecording(store, broadcast.broadcastId, { ...recording!, stretches });
}

/** Puts a recording on the air, in place of the previous one. */
export function putOnAir(
  store: Store,
  broadcast: ConferenceBroadcast,
  next: OnAirPart,
  origin: Pick<BroadcastRecording, 'isOnlyRecorded' | 'isEarlier'>,
) {
  const { stretches, ...about } = broadcastRecordingOf(store, broadcast) ?? nothingRecorded;
  // Devices repeat this request after each reconnection, so the recording may already be in the list.
  const isKnown = stretches.some(
    ({ uid, momentId }) => uid === next.uid && momentId === next.momentId,
  );
  if (isKnown) return putBackOnAir(store, broadcast, next.uid);
  const earlier = stretches.map((part) => leaveAir(store, part));
  const { endedAt } = broadcast;
  const latest = endedAt && !origin.isOnlyRecorded ? endOnAir(next, endedAt) : next;
  const recording = { ...about, ...origin, stretches: [...earlier, latest] };
  putRecording(store, broadcast.broadcastId, recording);
}

/**
 * Takes senders off the air who no longer organize the conference. Their broadcasts stay open, so that a colleague can
 * continue them.
 */
export function takeStrangersOffAir(
  store: Store,
  owner: number,
  conferenceId: bigint,
  organizers: number[],
) {
  const sessions = store.collections.sessions
    .of(owner)
    .filter((session) => session.conferenceId === conferenceId)
    .map(({ sessionId }) => sessionId);
  for (const broadcast of store.collections.broadcasts.of(owner)) {
    const sender = broadcastRecordingOf(store, broadcast)?.stretches.at(-1)?.uid;
    const isStranger = sender !== undefined && !organizers.includes(sender);
    if (isStranger && sessions.includes(broadcast.sessionId)) takeOffAir(store, broadcast);
  }
}

/** Returns all lines that were spoken in a broadcast so far. */
export const linesOf = (store: Store, broadcast: Pick<ConferenceBroadcast, 'broadcastId'>) =>
  airedOf(store, broadcastRecordingOf(store, broadcast)?.stretches ?? []).flatMap((aired) =>
    wordsOf(store, aired),
  );
