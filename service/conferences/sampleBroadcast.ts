import { setTimeout as wait } from 'node:timers/promises';
import { timestampDate, timestampFromMs, timestampNow } from '@bufbuild/protobuf/wkt';
import { LiveSummaryBlockKind } from '#schema/agent/summary/v1/live_summary_pb.ts';
import type { RunEvent } from '#schema/agent/summary/v1/run_events_pb.ts';
import {
  type ConferenceBroadcast,
  ConferenceBroadcastSchema,
} from '#schema/vorlane/conference/v1/broadcast_pb.ts';
import type { ConferenceSession } from '#schema/vorlane/conference/v1/session_pb.ts';
import { create } from '#schema/runtime.ts';
import type { ServiceContext } from '../controller.ts';
import { playlistType } from '../core/objectStore.ts';
import { harbour } from '../sample/conferences/harbour.ts';
import { harbourDay } from '../sample/conferences/programmes.ts';
import { keepFile, LivePicture } from '../sample/conferences/talkFiles.ts';
import { segmentsOf, summaryAfter } from '../sample/conferences/talkTexts.ts';
import type { Store } from '../store.ts';
import {
  deleteBroadcastRecording,
  putRecording,
  broadcastRecordingOf,
  stretchesOf,
} from './broadcastRecording.ts';
import { broadcastsOf, isEmpty } from './broadcasts.ts';
import { saveBroadcastResults, openRecording } from './saveBroadcastResults.ts';
import { endPicture, pictureKey } from './liveMedia.ts';
import { rescheduleConference } from './rescheduleConference.ts';

/** How long after its end the sample talk can begin again. */
const restMs = 10 * 60_000;
/** How long it takes until the sample talk has its minutes (the summary). A real talk needs some time for this, too. */
const writingMs = 4000;
/**
 * Each video file is sent earlier by this time, because players stay two files behind. The picture then matches the
 * transcript.
 */
const aheadMs = 12_000;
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
export function isDue(store: Store, uid: number, { sessionId }: ConferenceSession): boolean {
  if (!sampleTalkSessions(store).get(sessionId)) return false;
  const broadcasts = broadcastsOf(store, uid, sessionId);
  const isHeld = broadcasts.some((each) => isAdded(store, each) && !isEmpty(store, each));
  if (isHeld) return false;
  const [last] = broadcasts;
  if (!last) return true;
  return !last.live && Date.now() - timestampDate(last.endedAt!).getTime() > restMs;
}

/** Whether the conference of a sample talk is as it was created: no organizer has changed it or broadcast anything. */
function isUntouched(store: Store, uid: number, talk: ConferenceSession): boolean {
  const { conferences, sessions } = store.collections;
  const titles = harbourDay.sessions.map(({ title }) => title);
  const isHeld = ({ sessionId }: ConferenceSession) =>
    broadcastsOf(store, uid, sessionId).some(
      (broadcast) => sessionId !== talk.sessionId || isAdded(store, broadcast),
    );
  return (
    conferences.get(uid, talk.conferenceId).etag === '1' &&
    sessions
      .of(uid)
      .filter(({ conferenceId }) => conferenceId === talk.conferenceId)
      .every((each) => each.etag === '1' && titles.includes(each.title) && !isHeld(each))
  );
}

const startOf = ({ startedAt }: ConferenceBroadcast) => timestampDate(startedAt!).getTime();

interface Step {
  atMs: number;
  event: RunEvent['event'] | Parameters<Store['runEvents']['add']>[2];
}

/** Returns the beginning of a line, up to the given share of its words. */
const begun = (text: string, share: number) => {
  const words = text.split(' ');
  return words.slice(0, Math.ceil(words.length * share)).join(' ');
};

/**
 * Returns the events of the sample talk with their times. Each line grows in steps, is completed, and may extend the
 * live summary.
 */
function scoreOf(runId: string): Step[] {
  const segments = segmentsOf(harbour, runId);
  const steps = segments.flatMap((segment, index): Step[] => {
    const { startMs, durationMs = 0n, text, translations: _, ...about } = segment;
    const line = { ...about, $typeName: undefined, startMs, durationMs };
    const partial = (share: number): Step => ({
      atMs: Number(startMs) + Number(durationMs) * share,
      event: { case: 'asrPartial', value: { ...line, text: begun(text, share) } },
    });
    const atMs = Number(startMs + durationMs);
    const value = { ...line, text, translations: segment.translations };
    const said = segments.slice(0, index + 1);
    const summary = summaryAfter(harbour, said, LiveSummaryBlockKind.INFO);
    const before = summaryAfter(harbour, said.slice(0, -1), LiveSummaryBlockKind.INFO);
    const hasGrown = summary.upserts.length > before.upserts.length;
    const change = { case: 'blocks' as const, value: summary };
    return [
      ...[0.25, 0.5, 0.75].map(partial),
      { atMs, event: { case: 'asrFinal', value } },
      ...(hasGrown
        ? [
            {
              atMs,
              event: { case: 'liveSummary', value: { revision: BigInt(index + 1), change } },
            } as Step,
          ]
        : []),
    ];
  });
  const atMs = steps.at(-1)!.atMs + 2000;
  return [...steps, { atMs, event: { case: 'sessionCompleted', value: {} } }];
}

/** Plays sample talks to the audience, as if an organizer broadcast them. */
class SampleTalks {
  constructor(private readonly context: ServiceContext) {
    this.#keepToday();
    setInterval(() => this.#keepToday(), minuteMs).unref();
    for (const { uid, item } of context.collections.broadcasts.all()) {
      const isPlayed = sampleTalkSessions(context).get(item.sessionId) && !isAdded(context, item);
      if (isPlayed && !item.hasMinutes) this.#hold(uid, item);
    }
  }

  enter(uid: number, session: ConferenceSession) {
    if (!isDue(this.context, uid, session)) return;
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
    this.#hold(uid, broadcast);
  }

  /** Plays the talk until its end. After a restart of the service, the talk continues where it was interrupted. */
  #hold(uid: number, broadcast: ConferenceBroadcast) {
    const goOn = async () => {
      if (broadcast.live) await Promise.all([this.#speak(uid, broadcast), this.#show(broadcast)]);
      await this.#end(uid, broadcast);
    };
    goOn().catch((failure: unknown) => {
      if (!this.context.state.isClosed) console.error(failure);
    });
  }

  /** Whether the talk must stop, because the service is closed or the organizers have taken over. */
  #isLeft({ sessionId }: ConferenceBroadcast) {
    return this.context.state.isClosed || !sampleTalkSessions(this.context).get(sessionId);
  }

  /** Waits until the given time of the broadcast. Returns whether the talk still goes on. */
  async #until(broadcast: ConferenceBroadcast, atMs: number): Promise<boolean> {
    const left = startOf(broadcast) + atMs - Date.now();
    if (left > 0) await wait(left, undefined, { ref: false });
    return !this.#isLeft(broadcast);
  }

  async #speak(uid: number, broadcast: ConferenceBroadcast) {
    const { runId } = stretchesOf(this.context, broadcast)[0]!;
    const told = this.context.runEvents.of(runId).last;
    for (const { atMs, event } of scoreOf(runId).slice(told)) {
      if (!(await this.#until(broadcast, atMs))) return;
      this.context.runEvents.add(uid, runId, event);
    }
  }

  async #show(broadcast: ConferenceBroadcast) {
    const picture = new LivePicture(harbour);
    await keepFile(this.context, picture.file);
    for (const [index, startMs] of picture.starts.entries()) {
      const next = picture.starts[index + 1];
      const isPast = next !== undefined && Date.now() > startOf(broadcast) + next - aheadMs;
      if (isPast) continue;
      if (!(await this.#until(broadcast, startMs - aheadMs))) return;
      const list = new TextEncoder().encode(picture.listAfter(index + 1));
      await this.context.objects.put(pictureKey(this.context, broadcast), playlistType, list);
    }
  }

  async #end(uid: number, broadcast: ConferenceBroadcast) {
    const { collections, state } = this.context;
    if (this.#isLeft(broadcast)) return;
    // If the service was stopped during the talk, the talk may have ended long ago. So calculate the end from its
    // length.
    const lengthMs = scoreOf('').at(-1)!.atMs;
    const endedAt = broadcast.endedAt ?? timestampFromMs(startOf(broadcast) + lengthMs);
    const ended = collections.broadcasts.put(uid, broadcast.broadcastId, {
      ...broadcast,
      live: false,
      endedAt,
    });
    endPicture(this.context, broadcast);
    await wait(writingMs, undefined, { ref: false });
    await this.context.processingHeld;
    if (!state.isClosed) await saveBroadcastResults(this.context, uid, ended, harbour);
    this.#keepToday();
  }

  /**
   * Moves the sample conference, so that its talk is always planned for the current half hour. Once an organizer has
   * changed the conference, its times stay.
   */
  #keepToday() {
    const { collections, state } = this.context;
    if (state.isClosed) return;
    for (const [sessionId, { uid }] of sampleTalkSessions(this.context).entries()) {
      const session = collections.sessions.find(uid, sessionId);
      if (!session) continue;
      const isLive = broadcastsOf(this.context, uid, session.sessionId).some(({ live }) => live);
      if (isLive || !isUntouched(this.context, uid, session)) continue;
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
