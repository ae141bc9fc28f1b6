/*
 * Fills a store with two sample conferences from the plans in `programmes.ts`. Relative times in a
 * plan become real ones first, then the conference, its halls and its sessions are added in this
 * order, because each step needs ids from the one before. A talk that is already over gets a
 * finished broadcast with its results, and a talk that isn't over is noted in `sampleTalkSessions`
 * under its session id.
 */
import { type Timestamp, timestampFromMs } from '@bufbuild/protobuf/wkt';
import { create } from '#schema/runtime.ts';
import { ConferenceBroadcastSchema } from '#schema/vorlane/conference/v1/broadcast_pb.ts';
import { ConferenceStatus } from '#schema/vorlane/conference/v1/conference_pb.ts';
import {
  type ConferenceSession,
  ConferenceSessionStatus,
} from '#schema/vorlane/conference/v1/session_pb.ts';
import { addConference, addSession, addVenue } from '../../conferences/addConference.ts';
import { putRecording } from '../../conferences/broadcastRecording.ts';
import { thisHalfHour } from '../../conferences/rescheduleConference.ts';
import { sampleTalkSessions } from '../../conferences/sampleBroadcast.ts';
import { saveBroadcastResults, openRecording } from '../../conferences/saveBroadcastResults.ts';
import { clockIn } from '../../core/days.ts';
import type { Store } from '../../store.ts';
import {
  harbourDay,
  type SampleConference,
  type SampleSession,
  sharingStreets,
} from './programmes.ts';
import type { Talk } from './talk.ts';
import { keepFile, spokenOf } from './talkFiles.ts';

const minuteMs = 60_000;

/** Stores a past talk as if it had been broadcast. */
async function addBroadcast(
  store: Store,
  uid: number,
  { sessionId, startsAt }: ConferenceSession,
  talk: Talk,
) {
  // The broadcast lasts as long as all parts of the replay together.
  const lengthMs = spokenOf(talk).files.reduce((sum, { durationMs }) => sum + durationMs, 0);
  // Keeps the fraction of the start and adds whole seconds, rounded up: 61,200 ms become 62
  // seconds, so the end is not before the recording's end.
  const endedAt: Timestamp = {
    ...startsAt!,
    seconds: startsAt!.seconds + BigInt(Math.ceil(lengthMs / 1000)),
  };
  const broadcast = create(ConferenceBroadcastSchema, {
    broadcastId: BigInt(store.state.nextId('conference_broadcast')),
    sessionId,
    sequence: 1,
    startedAt: startsAt,
    endedAt,
  });
  putRecording(store, broadcast.broadcastId, openRecording(store, uid, talk, startsAt));
  store.collections.broadcasts.put(uid, broadcast.broadcastId, broadcast);
  await saveBroadcastResults(store, uid, broadcast, talk, endedAt);
}

async function addSampleConference(store: Store, uid: number, planned: SampleConference) {
  const { daysAgo, venues, sessions, speakers, cover, organizer, ...about } = planned;
  // A plan without `daysAgo`, or with 0, is laid around the current half hour. With 15, the main
  // session is placed fifteen days back, at hour 10.
  const main = daysAgo ? clockIn(-daysAgo, 10).getTime() : thisHalfHour();
  function startOf({ from, daysLater = 0 }: Pick<SampleSession, 'from' | 'daysLater'>) {
    const start = new Date(main + from * minuteMs);
    // Don't set the date of a session that is today. On the day when clocks go back, `setDate` could move the session
    // by an hour.
    if (daysLater > 0) start.setDate(start.getDate() + daysLater);
    return start.getTime();
  }
  // Needed before the conference is added, because its first and last day come from the earliest
  // and latest start.
  const starts = sessions.map(startOf);
  const { conferenceId } = addConference(store, uid, {
    ...about,
    coverImageUrl: `/objects/${await keepFile(store, cover)}`,
    organizerDisplayName: organizer,
    timeZone: Intl.DateTimeFormat().resolvedOptions().timeZone,
    startsOn: timestampFromMs(Math.min(...starts)),
    endsOn: timestampFromMs(Math.max(...starts)),
    status: ConferenceStatus.PUBLISHED,
  });
  // Keeps the order of the plan, so that `venue` of a session works as an index into `halls`.
  const halls = venues.map((venue, sortOrder) =>
    addVenue(store, uid, { ...venue, conferenceId, sortOrder, published: true }),
  );
  for (const each of sessions) {
    // Takes out what must be converted. The rest, `session`, holds just the fields that are stored
    // as they are.
    const { talk, isDraft, venue, minutes, from, daysLater, speakers: ids, ...session } = each;
    const startMs = startOf({ from, daysLater });
    // A session that ends at this very moment counts as over. One with `from` -90 and 60 minutes
    // ends 30 minutes before the main start.
    const isOver = startMs + minutes * minuteMs <= Date.now();
    const added = addSession(store, uid, {
      ...session,
      conferenceId,
      venueId: halls[venue]!.venueId,
      speakers: ids.map((speakerId) => ({ ...speakers[speakerId], speakerId })),
      startsAt: timestampFromMs(startMs),
      endsAt: timestampFromMs(startMs + minutes * minuteMs),
      status: isOver ? ConferenceSessionStatus.ENDED : ConferenceSessionStatus.SCHEDULED,
      published: !isDraft,
    });
    if (!talk) continue;
    if (isOver) await addBroadcast(store, uid, added, talk);
    else sampleTalkSessions(store).put(added.sessionId, { uid });
  }
}

/** Adds two sample conferences: one in the past, with transcripts, and one on the day when the service first starts. */
export async function addSampleConferences(store: Store, uid: number) {
  await addSampleConference(store, uid, sharingStreets);
  await addSampleConference(store, uid, harbourDay);
}
