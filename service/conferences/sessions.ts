import type { MessageInitShape } from '@bufbuild/protobuf';
import { setTimeout as wait } from 'node:timers/promises';
import { WebSocket } from 'ws';
import {
  type SummarizeDocument,
  SummarizeDocumentSchema,
} from '#schema/agent/summary/v1/document_pb.ts';
import { type RunEvent, RunEventSchema } from '#schema/agent/summary/v1/run_events_pb.ts';
import { MomentTranscriptSchema } from '#schema/agent/summary/v1/transcript_pb.ts';
import {
  type ConferenceBroadcast,
  ListConferenceSessionBroadcastsResponseSchema,
} from '#schema/vorlane/conference/v1/broadcast_pb.ts';
import {
  type ConferenceSessionDetailSchema,
  ConferenceSpeakerBindingOrigin,
  GetConferenceSessionRequestSchema,
  GetConferenceSessionResponseSchema,
} from '#schema/vorlane/conference/v1/session_detail_pb.ts';
import { StreamConferenceSessionEventsRequestSchema } from '#schema/vorlane/conference/v1/session_event_pb.ts';
import type { ConferenceSession } from '#schema/vorlane/conference/v1/session_pb.ts';
import type { ApiRequest, Controller } from '../core/routeTypes.ts';
import { onSocketMessage } from '../core/socketMessages.ts';
import { read, reply } from '../core/messages.ts';
import { cursorPage } from '../core/pagination.ts';
import type { Store } from '../store.ts';
import { redactForGuests } from '../summary/redactForGuests.ts';
import { followRun } from '../summary/followRun.ts';
import { translationKey } from '../summary/results.ts';
import {
  broadcastsOf,
  chosenBroadcast,
  presentBroadcast,
  broadcastRecordingOf,
} from './broadcasts.ts';
import { presentConference, publishedSession, wantedPage } from './conferenceViews.ts';
import { startSampleBroadcasts } from './sampleBroadcast.ts';

const lookEveryMs = 200;

/** The recording of a broadcast. One that has just been opened has none yet: its listeners wait for it. */
async function recordingInTime(
  store: Store,
  socket: WebSocket,
  { broadcastId, live }: ConferenceBroadcast,
) {
  const { broadcasts } = store.collections;
  const isAwaited = () =>
    live &&
    socket.readyState === WebSocket.OPEN &&
    !store.state.isClosed &&
    broadcasts.find(broadcasts.ownerOf(broadcastId) ?? 0, broadcastId)?.live === true;
  const find = () => broadcastRecordingOf(store, { broadcastId });
  while (!find() && isAwaited()) await wait(lookEveryMs, undefined, { ref: false });
  return find();
}

/** Everything that the audience sees of a session and of one of its broadcasts. */
function detailOf(
  store: Store,
  session: ConferenceSession,
  broadcast: ConferenceBroadcast | undefined,
  languages: string[],
): MessageInitShape<typeof ConferenceSessionDetailSchema> {
  const recording = broadcast && broadcastRecordingOf(store, broadcast);
  if (!recording) return { session, broadcast: broadcast && presentBroadcast(store, broadcast) };
  const { uid, runId, momentId, bindings } = recording;
  const { runs, documents, transcripts } = store.collections;
  const run = runs.find(uid, runId);
  const transcript = transcripts.find(uid, momentId);

  function documentAt(key = ''): SummarizeDocument | undefined {
    const found = documents.find(uid, key);
    return found && redactForGuests(SummarizeDocumentSchema, found);
  }
  const document = documentAt(run?.documentId);

  function documentIn(language: string): SummarizeDocument[] {
    const isOriginal = language === run?.outputLanguages[0];
    const found = isOriginal
      ? document
      : documentAt(translationKey(run?.documentId ?? '', language));
    return found ? [{ ...found, language }] : [];
  }

  const isMissing = !broadcast.live && !broadcast.hasMinutes;
  return {
    session,
    broadcast: presentBroadcast(store, broadcast),
    document,
    documents: languages.flatMap(documentIn),
    availableLanguages: (document && run?.outputLanguages) ?? [],
    transcript: transcript && redactForGuests(MomentTranscriptSchema, transcript),
    speakerBindings: bindings.map((binding) => ({
      ...binding,
      origin: ConferenceSpeakerBindingOrigin.MANUAL,
    })),
    warnings: isMissing ? [{ code: 'VORLANE_INCLUDE_NOT_READY' }] : [],
  };
}

const asGuestsHear = (event: RunEvent) => redactForGuests(RunEventSchema, event);

/** The sessions of conferences, with what was and is broadcast of them. */
export const conferenceSessions: Controller = (context) => {
  const stage = startSampleBroadcasts(context);

  function detail(call: ApiRequest) {
    const { broadcastId, languages } = read(GetConferenceSessionRequestSchema, call);
    const found = publishedSession(context, call);
    if (!broadcastId) stage.enter(found.uid, found.session);
    const { uid, conference, session } = publishedSession(context, call);
    const broadcast = chosenBroadcast(context, uid, session.sessionId, broadcastId);
    return reply(GetConferenceSessionResponseSchema, {
      conference: presentConference(context, uid, conference),
      detail: detailOf(context, session, broadcast, languages),
    });
  }

  function broadcasts(call: ApiRequest) {
    const { uid, session } = publishedSession(context, call);
    const all = broadcastsOf(context, uid, session.sessionId);
    const { page, pageInfo } = cursorPage(all, wantedPage(call));
    const shown = page.map((broadcast) => presentBroadcast(context, broadcast));
    return reply(ListConferenceSessionBroadcastsResponseSchema, {
      broadcasts: { broadcasts: shown, pageInfo },
    });
  }

  /** Nobody hears more of a session than may open it. */
  function endWhenTakenBack(socket: WebSocket, call: ApiRequest): void {
    const timer = setInterval(() => {
      try {
        publishedSession(context, call);
      } catch {
        socket.close(1000);
      }
    }, 1000).unref();
    socket.once('close', () => clearInterval(timer));
  }

  const follow = (socket: WebSocket, call: ApiRequest) =>
    onSocketMessage(
      socket,
      StreamConferenceSessionEventsRequestSchema,
      async ({ broadcastId, afterSequence }) => {
        const { uid, session } = publishedSession(context, call);
        endWhenTakenBack(socket, call);
        const broadcast = chosenBroadcast(context, uid, session.sessionId, broadcastId);
        const recording = broadcast && (await recordingInTime(context, socket, broadcast));
        const log = recording && context.runEvents.of(recording.runId);
        // Of a broadcast that is over, only the last one still has its events.
        const hasEvents = log && (broadcast.live || log.last > 0);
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
