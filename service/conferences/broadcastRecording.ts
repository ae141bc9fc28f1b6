import type { ConferenceBroadcast } from '#schema/vorlane/conference/v1/broadcast_pb.ts';
import { HttpError } from '../core/httpError.ts';
import { isStillMade } from '../moments/playback.ts';
import type { Store } from '../store.ts';
import { endPicture } from './liveMedia.ts';
import { forgetVideos, type ReplayFile } from './sentVideos.ts';
import { airedOf, endOnAir, leaveAir, type Stretch, turnOf, wordsOf } from './stretches.ts';

export interface SpeakerKnowledge {
  speakerId: string;
  externalId: string;
  title: string;
  url: string;
  excerpt: string;
  publishedAt: string;
}

/** What a broadcast is made of: what was on the air, and what is known of it. */
export interface BroadcastRecording {
  /** In the order in which they were sent. The last one may still be. */
  stretches: Stretch[];
  /** Which listed speaker a speaker of the transcript is. */
  bindings: { transcriptSpeakerId: string; speakerId: string }[];
  replay: Partial<Record<'audio' | 'video', ReplayFile[]>>;
  /** What its speakers have said elsewhere. */
  knowledge?: SpeakerKnowledge[];
  /** Nobody opened and ends the broadcast: it is there because this was recorded, and as long as it is. */
  isOnlyRecorded?: boolean;
  /** It was over when somebody added it, while another was on the air: the audience of that one stays there. */
  isEarlier?: boolean;
  /** When a rehearsal was over, in milliseconds since the epoch. Undefined if the broadcast belongs to the talk. */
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
  (stretch: Stretch): boolean =>
    stretch.uid === uid && (momentId === undefined || stretch.momentId === String(momentId));

/** The broadcasts in which a recording was on the air, or any of the user's. */
export const broadcastsWith = (store: Store, uid: number, momentId?: bigint) =>
  store.collections.broadcasts
    .all()
    .map(({ item }) => item)
    .filter((each) => broadcastRecordingOf(store, each)?.stretches.some(isOf(uid, momentId)));

/** Whoever deletes a recording deletes its sound, which the videos of its broadcasts have, too. */
export function forgetFilmed(
  store: Store,
  broadcasts: ConferenceBroadcast[],
  uid: number,
  momentId: bigint,
) {
  for (const broadcast of broadcasts) {
    const stretches = airedOf(store, broadcastRecordingOf(store, broadcast)!.stretches);
    const deleted = stretches.findIndex(isOf(uid, momentId));
    forgetVideos(store, broadcast, (filmed) => turnOf(stretches, filmed) === deleted);
  }
}

/** Whoever sends the broadcast is off the air, while the device goes on. */
export function takeOffAir(
  store: Store,
  broadcast: Pick<ConferenceBroadcast, 'broadcastId'>,
  about: Pick<BroadcastRecording, 'rehearsedUntil'> = {},
) {
  const recording = broadcastRecordingOf(store, broadcast) ?? nothingRecorded;
  const stretches = recording.stretches.map((stretch) => leaveAir(store, stretch));
  putRecording(store, broadcast.broadcastId, { ...recording, ...about, stretches });
}

/** Whoever is shut out for longer is told, and may say what is not for the audience. */
const longestAbsenceMs = 60_000;

/** Whoever was shut out for a moment, and sends again or says again what they record, is heard as before. */
export function putBackOnAir(store: Store, broadcast: ConferenceBroadcast, uid: number) {
  const recording = broadcastRecordingOf(store, broadcast);
  const latest = recording?.stretches.at(-1);
  const isLeft = latest?.left && latest.uid === uid && isStillMade(store, uid, latest.runId);
  if (!isLeft || broadcast.endedAt) return;
  if (Date.now() - latest.left!.atMs > longestAbsenceMs)
    throw new HttpError(409, 'CONFERENCE_RECORDING_PRIVATE', 'It has gone on in private');
  const stretches = recording!.stretches.with(-1, { ...latest, left: undefined });
  putRecording(store, broadcast.broadcastId, { ...recording!, stretches });
}

/** From now on the audience hears this recording, and no longer what it heard before. */
export function putOnAir(
  store: Store,
  broadcast: ConferenceBroadcast,
  next: Stretch,
  origin: Pick<BroadcastRecording, 'isOnlyRecorded' | 'isEarlier'>,
) {
  const { stretches, ...about } = broadcastRecordingOf(store, broadcast) ?? nothingRecorded;
  // Devices say so whenever they connect, and at the end.
  const isKnown = stretches.some(
    ({ uid, momentId }) => uid === next.uid && momentId === next.momentId,
  );
  if (isKnown) return putBackOnAir(store, broadcast, next.uid);
  const earlier = stretches.map((stretch) => leaveAir(store, stretch));
  const { endedAt } = broadcast;
  const latest = endedAt && !origin.isOnlyRecorded ? endOnAir(store, next, endedAt) : next;
  const recording = { ...about, ...origin, stretches: [...earlier, latest] };
  putRecording(store, broadcast.broadcastId, recording);
}

/** Whoever no longer organizes a conference is off the air. A colleague can go on with the broadcast. */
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

/** Everything that was said until now, in a broadcast that runs or is over. */
export const linesOf = (store: Store, broadcast: Pick<ConferenceBroadcast, 'broadcastId'>) =>
  airedOf(store, broadcastRecordingOf(store, broadcast)?.stretches ?? []).flatMap((aired) =>
    wordsOf(store, aired),
  );
