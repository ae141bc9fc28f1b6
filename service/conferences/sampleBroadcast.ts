import { setTimeout as wait } from 'node:timers/promises';
import { timestampDate, timestampFromMs, timestampNow } from '@bufbuild/protobuf/wkt';
import { create } from '#schema/runtime.ts';
import {
  type ConferenceBroadcast,
  ConferenceBroadcastSchema,
} from '#schema/vorlane/conference/v1/broadcast_pb.ts';
import type { ConferenceSession } from '#schema/vorlane/conference/v1/session_pb.ts';
import type { ServiceContext } from '../controller.ts';
import { playlistType } from '../core/objectRequests.ts';
import { harbour } from '../sample/conferences/harbour.ts';
import { harbourDay } from '../sample/conferences/programmes.ts';
import { keepFile, LivePicture } from '../sample/conferences/talkFiles.ts';
import type { Store } from '../store.ts';
import {
  deleteBroadcastRecording,
  putRecording,
  broadcastRecordingOf,
  stretchesOf,
} from './broadcastRecording.ts';
import { broadcastsOf } from './broadcasts.ts';
import { isEmpty } from './isForGuests.ts';
import { endPicture, pictureKey } from './liveMedia.ts';
import { rescheduleConference } from './rescheduleConference.ts';
import { sampleTalkEvents } from './sampleTalkEvents.ts';
import { saveBroadcastResults, openRecording } from './saveBroadcastResults.ts';

/** How long after its end the sample talk can begin again. */
const breakMs = 10 * 60_000;
/** How long it takes until the sample talk has its minutes (the summary). A real talk needs some time for this, too. */
const minutesDelayMs = 4000;
/**
 * Each video file is sent earlier by this time, because players stay two files behind. The picture then matches the
 * transcript.
 */
const videoLeadMs = 12_000;
const minuteMs = 60_000;

/** Sessions in which a sample talk begins when somebody opens them. */
export const sampleTalkSessions = ({ state }: Store) =>
  state.table<{ uid: number }>('staged_session');

/**
 * Removes the sample talk from a session, because its organizers start a broadcast of their own. A talk that is running
 * ends.
 */
export function removeSampleTalk(store: Store, uid: number, { sessionId }: ConferenceSession) {
  if (!sampleTalkSessions(store).get(sessionId)) return;
  sampleTalkSessions(store).delete(sessionId);
  const [last] = broadcastsOf(store, uid, sessionId);
  const recording = last?.live && broadcastRecordingOf(store, last);
  if (!recording) return;
  // End the events of the sample talk. Its audience then gets the events of the organizers' recording.
  store.runEvents.add(uid, recording.stretches[0]!.runId, { case: 'sessionCompleted', value: {} });
  deleteBroadcastRecording(store, last);
  endPicture(store, last);
}

/** Whether the broadcast is a recording that an organizer has added to the session, and not a sample talk. */
const isAdded = (store: Store, broadcast: ConferenceBroadcast) =>
  broadcastRecordingOf(store, broadcast)?.isOnlyRecorded === true;

/** Whether the sample talk begins when somebody opens the session. */
export function isSampleTalkDue(
  store: Store,
  uid: number,
  { sessionId }: ConferenceSession,
): boolean {
  if (!sampleTalkSessions(store).get(sessionId)) return false;
  const broadcasts = broadcastsOf(store, uid, sessionId);
  if (broadcasts.some((each) => isAdded(store, each) && !isEmpty(store, each))) return false;
  const [last] = broadcasts;
  if (!last) return true;
  return !last.live && Date.now() - timestampDate(last.endedAt!).getTime() > breakMs;
}

/** Whether the conference of a sample talk is as it was created: no organizer has changed it or broadcast anything. */
function isConferenceUnchanged(store: Store, uid: number, talk: ConferenceSession): boolean {
  const { conferences, sessions } = store.collections;
  const titles = harbourDay.sessions.map(({ title }) => title);
  const hasOwnBroadcast = ({ sessionId }: ConferenceSession) =>
    broadcastsOf(store, uid, sessionId).some(
      (broadcast) => sessionId !== talk.sessionId || isAdded(store, broadcast),
    );
  return (
    conferences.get(uid, talk.conferenceId).etag === '1' &&
    sessions
      .of(uid)
      .filter(({ conferenceId }) => conferenceId === talk.conferenceId)
      .every((each) => each.etag === '1' && titles.includes(each.title) && !hasOwnBroadcast(each))
  );
}

const startOf = ({ startedAt }: ConferenceBroadcast) => timestampDate(startedAt!).getTime();

/** Plays sample talks to the audience, as if an organizer broadcast them. */
class SampleTalks {
  constructor(private readonly context: ServiceContext) {
    this.#rescheduleConferences();
    setInterval(() => this.#rescheduleConferences(), minuteMs).unref();
    // Continue the talks that had no minutes yet when the service was stopped.
    for (const { uid, item } of context.collections.broadcasts.all()) {
      const isSample = sampleTalkSessions(context).get(item.sessionId) && !isAdded(context, item);
      if (isSample && !item.hasMinutes) this.#play(uid, item);
    }
  }

  /** Begins the sample talk of a session that somebody has opened. */
  beginIfDue(uid: number, session: ConferenceSession) {
    if (!isSampleTalkDue(this.context, uid, session)) return;
    const { collections, state, runEvents } = this.context;
    const [last] = broadcastsOf(this.context, uid, session.sessionId);
    const [lastTalk] = last ? stretchesOf(this.context, last) : [];
    // The events of the previous talk are no longer needed, because its lines are in its transcript.
    if (lastTalk) runEvents.delete(lastTalk.runId);
    const broadcast = create(ConferenceBroadcastSchema, {
      broadcastId: BigInt(state.nextId('conference_broadcast')),
      sessionId: session.sessionId,
      sequence: (last?.sequence ?? 0) + 1,
      startedAt: timestampNow(),
      live: true,
    });
    putRecording(this.context, broadcast.broadcastId, openRecording(this.context, uid, harbour));
    collections.broadcasts.put(uid, broadcast.broadcastId, broadcast);
    this.#play(uid, broadcast);
  }

  /** Plays the rest of a talk, and then stores its results. */
  #play(uid: number, broadcast: ConferenceBroadcast) {
    const playToTheEnd = async () => {
      if (broadcast.live)
        await Promise.all([this.#sendEvents(uid, broadcast), this.#sendVideo(broadcast)]);
      await this.#finish(uid, broadcast);
    };
    playToTheEnd().catch((failure: unknown) => {
      if (!this.context.state.isClosed) console.error(failure);
    });
  }

  /** Whether the talk must stop, because the service is closed or the organizers have taken over. */
  #isStopped({ sessionId }: ConferenceBroadcast) {
    return this.context.state.isClosed || !sampleTalkSessions(this.context).get(sessionId);
  }

  /** Waits until the given time of the talk. Returns false if the talk was stopped. */
  async #waitUntil(broadcast: ConferenceBroadcast, atMs: number): Promise<boolean> {
    const remainingMs = startOf(broadcast) + atMs - Date.now();
    if (remainingMs > 0) await wait(remainingMs, undefined, { ref: false });
    return !this.#isStopped(broadcast);
  }

  async #sendEvents(uid: number, broadcast: ConferenceBroadcast) {
    const { runId } = stretchesOf(this.context, broadcast)[0]!;
    const sentCount = this.context.runEvents.of(runId).last;
    for (const { atMs, event } of sampleTalkEvents(runId).slice(sentCount)) {
      if (!(await this.#waitUntil(broadcast, atMs))) return;
      this.context.runEvents.add(uid, runId, event);
    }
  }

  async #sendVideo(broadcast: ConferenceBroadcast) {
    const picture = new LivePicture(harbour);
    await keepFile(this.context, picture.file);
    for (const [index, startMs] of picture.starts.entries()) {
      const nextMs = picture.starts[index + 1];
      const isPast = nextMs !== undefined && Date.now() > startOf(broadcast) + nextMs - videoLeadMs;
      if (isPast) continue;
      if (!(await this.#waitUntil(broadcast, startMs - videoLeadMs))) return;
      const playlist = new TextEncoder().encode(picture.listAfter(index + 1));
      await this.context.objects.put(pictureKey(this.context, broadcast), playlistType, playlist);
    }
  }

  /** Ends a talk, and stores its transcript, minutes and replay a little later. */
  async #finish(uid: number, broadcast: ConferenceBroadcast) {
    const { collections, state } = this.context;
    if (this.#isStopped(broadcast)) return;
    // If the service was stopped during the talk, the talk may have ended long ago. So calculate the end from its
    // length.
    const lengthMs = sampleTalkEvents('').at(-1)!.atMs;
    const endedAt = broadcast.endedAt ?? timestampFromMs(startOf(broadcast) + lengthMs);
    const ended = collections.broadcasts.put(uid, broadcast.broadcastId, {
      ...broadcast,
      live: false,
      endedAt,
    });
    endPicture(this.context, broadcast);
    await wait(minutesDelayMs, undefined, { ref: false });
    await this.context.processingHeld;
    if (!state.isClosed) await saveBroadcastResults(this.context, uid, ended, harbour);
    this.#rescheduleConferences();
  }

  /**
   * Moves the sample conference, so that its talk is always planned for the current half hour. Once an organizer has
   * changed the conference, its times stay.
   */
  #rescheduleConferences() {
    const { collections, state } = this.context;
    if (state.isClosed) return;
    for (const [sessionId, { uid }] of sampleTalkSessions(this.context).entries()) {
      const session = collections.sessions.find(uid, sessionId);
      if (!session) continue;
      const isLive = broadcastsOf(this.context, uid, session.sessionId).some(({ live }) => live);
      if (isLive || !isConferenceUnchanged(this.context, uid, session)) continue;
      try {
        state.transact(() => rescheduleConference(collections, uid, session));
      } catch (failure) {
        // The disk may be full. The next call, a minute later, tries again.
        console.error(failure);
      }
    }
  }
}

export const startSampleBroadcasts = (context: ServiceContext) => new SampleTalks(context);
