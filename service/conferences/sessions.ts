import type { WebSocket } from 'ws';
import { type RunEvent, RunEventSchema } from '#schema/agent/summary/v1/run_events_pb.ts';
import { ListConferenceSessionBroadcastsResponseSchema } from '#schema/vorlane/conference/v1/broadcast_pb.ts';
import {
  GetConferenceSessionRequestSchema,
  GetConferenceSessionResponseSchema,
} from '#schema/vorlane/conference/v1/session_detail_pb.ts';
import { StreamConferenceSessionEventsRequestSchema } from '#schema/vorlane/conference/v1/session_event_pb.ts';
import type { Asked } from '../ground/asked.ts';
import type { Family } from '../ground/calls.ts';
import { hear } from '../ground/frames.ts';
import { read, reply } from '../ground/messages.ts';
import { cursorPage } from '../ground/pages.ts';
import { forGuests } from '../summary/forGuests.ts';
import { followRun } from '../summary/followRun.ts';
import { broadcastsOf, chosenBroadcast, presentBroadcast } from './broadcasts.ts';
import { presentConference, publishedSession } from './programme.ts';
import { recordingInTime } from './recordingInTime.ts';
import { detailOf } from './sessionDetail.ts';
import { openStage } from './stage.ts';
import { wantedPage } from './wantedPage.ts';

const asGuestsHear = (event: RunEvent) => forGuests(RunEventSchema, event);

/** The sessions of conferences, with what was and is broadcast of them. */
export const conferenceSessions: Family = (ground) => {
  const stage = openStage(ground);

  function detail(asked: Asked) {
    const { broadcastId, languages } = read(GetConferenceSessionRequestSchema, asked);
    const found = publishedSession(ground, asked);
    if (!broadcastId) stage.enter(found.uid, found.session);
    const { uid, conference, session } = publishedSession(ground, asked);
    const broadcast = chosenBroadcast(ground, uid, session.sessionId, broadcastId);
    return reply(GetConferenceSessionResponseSchema, {
      conference: presentConference(ground, uid, conference),
      detail: detailOf(ground, session, broadcast, languages),
    });
  }

  function broadcasts(asked: Asked) {
    const { uid, session } = publishedSession(ground, asked);
    const all = broadcastsOf(ground, uid, session.sessionId);
    const { page, pageInfo } = cursorPage(all, wantedPage(asked));
    const shown = page.map((broadcast) => presentBroadcast(ground, broadcast));
    return reply(ListConferenceSessionBroadcastsResponseSchema, {
      broadcasts: { broadcasts: shown, pageInfo },
    });
  }

  /** Nobody hears more of a session than may open it. */
  function endWhenTakenBack(socket: WebSocket, asked: Asked): void {
    const timer = setInterval(() => {
      try {
        publishedSession(ground, asked);
      } catch {
        socket.close(1000);
      }
    }, 1000).unref();
    socket.once('close', () => clearInterval(timer));
  }

  const follow = (socket: WebSocket, asked: Asked) =>
    hear(
      socket,
      StreamConferenceSessionEventsRequestSchema,
      async ({ broadcastId, afterSequence }) => {
        const { uid, session } = publishedSession(ground, asked);
        endWhenTakenBack(socket, asked);
        const broadcast = chosenBroadcast(ground, uid, session.sessionId, broadcastId);
        const recording = broadcast && (await recordingInTime(ground, socket, broadcast));
        const log = recording && ground.runEvents.of(recording.runId);
        // Of a broadcast that is over, only the last one still has its events.
        const hasEvents = log && (broadcast.live || log.events.length > 0);
        if (hasEvents) await followRun(socket, log, afterSequence, asGuestsHear);
        else socket.close(1000);
      },
    );

  return {
    calls: [
      ['GET', '/conferences/{slug}/sessions/{session}', 'anyone', detail],
      ['GET', '/conferences/{slug}/sessions/{session}/broadcasts', 'anyone', broadcasts],
    ],
    streams: [
      [
        '/ws/conferences/{slug}/sessions/{session}/events',
        'vorlane.v1.conference-session-events',
        'anyone',
        follow,
      ],
    ],
  };
};
