/*
 * Answers requests for a published session, for the list of its broadcasts, and for a stream of
 * one broadcast's events. Each handler looks up the published session first and then picks the
 * broadcasts that this caller may see. Opening a session can also begin its sample talk, which
 * then appears in the same answer. The detail joins the minutes and transcripts of the broadcast's
 * public parts, and the stream checks the session again for as long as it runs.
 */
import type { MessageInitShape } from '@bufbuild/protobuf';
import type { WebSocket } from 'ws';
import type { SummarizeDocument } from '#schema/agent/summary/v1/document_pb.ts';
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
import type { Controller } from '../controller.ts';
import { read, reply } from '../core/messages.ts';
import { cursorPage } from '../core/pagination.ts';
import type { ApiRequest } from '../core/routeTypes.ts';
import { onSocketMessage } from '../core/socketMessages.ts';
import type { Store } from '../store.ts';
import { broadcastRecordingOf, type Stretch } from './broadcastRecording.ts';
import { withReplay } from './broadcastReplay.ts';
import { broadcastsOf, chosenBroadcast } from './broadcasts.ts';
import { presentConference, publishedSession, wantedPage } from './conferenceViews.ts';
import { isForGuests } from './isForGuests.ts';
import { joinMinutes, joinTranscripts } from './minutes.ts';
import { shownBroadcast } from './organizerAccess.ts';
import { publicPartsOf } from './publicParts.ts';
import { startSampleBroadcasts } from './sampleBroadcast.ts';
import { sendBroadcastEvents } from './sendBroadcastEvents.ts';

/** Returns what the audience sees of a session and of one of its broadcasts. */
function detailOf(
  store: Store,
  session: ConferenceSession,
  broadcast: ConferenceBroadcast | undefined,
  languages: string[],
): MessageInitShape<typeof ConferenceSessionDetailSchema> {
  const recording = broadcast && broadcastRecordingOf(store, broadcast);
  // Without a recording there are no parts to join, so only the session and the broadcast, if
  // there is one, are returned.
  if (!recording) return { session, broadcast: broadcast && withReplay(store, broadcast) };
  // The audience of a live broadcast gets the transcript as events, so leave it out here.
  const parts = broadcast.live ? [] : publicPartsOf(store, broadcast);
  const document = joinMinutes(store, parts);
  // A requested language without minutes returns an empty list, which the flatMap below drops.
  const documentIn = (language: string): SummarizeDocument[] => {
    const found = joinMinutes(store, parts, language);
    return found ? [{ ...found, language }] : [];
  };
  // Parts can have different output languages. Parts in en, de and in en, fr give en, de, fr: each
  // language once, in the order of its first appearance. A part whose run isn't found adds none.
  const languagesOf = ({ uid, runId }: Stretch) =>
    store.collections.runs.find(uid, runId)?.outputLanguages ?? [];
  // An ended broadcast without public parts gets no warning, because the audience has no minutes
  // to wait for.
  const isMissing = !broadcast.live && !broadcast.hasMinutes && parts.length > 0;
  return {
    session,
    broadcast: withReplay(store, broadcast),
    document,
    documents: languages.flatMap(documentIn),
    availableLanguages: document ? [...new Set(parts.flatMap(languagesOf))] : [],
    transcript: joinTranscripts(store, parts),
    speakerBindings: recording.bindings.map((binding) => ({
      ...binding,
      origin: ConferenceSpeakerBindingOrigin.MANUAL,
    })),
    warnings: isMissing ? [{ code: 'VORLANE_INCLUDE_NOT_READY' }] : [],
  };
}

/** Serves the sessions of published conferences, with their broadcasts. */
export const conferenceSessions: Controller = (context) => {
  // Create this once per controller, not per request: it starts a timer that runs every minute and
  // resumes unfinished talks, so a second instance would play those talks twice.
  const sampleTalks = startSampleBroadcasts(context);

  function detail(call: ApiRequest) {
    const { broadcastId, languages } = read(GetConferenceSessionRequestSchema, call);
    const found = publishedSession(context, call);
    // Only a request that names no broadcast can begin a talk, so looking at an older broadcast
    // doesn't start one. The new broadcast is stored before this call returns, and the lookup
    // below can find it.
    if (!broadcastId) sampleTalks.beginIfDue(found.uid, found.session);
    // Look the session up again, so that the answer is built from what is stored after a talk may
    // have begun.
    const { uid, conference, session } = publishedSession(context, call);
    // The two user ids differ in role: `call.uid` is the caller, while `uid` is the user under
    // whom the session is stored.
    const broadcast = shownBroadcast(context, call.uid, { uid, session }, broadcastId);
    return reply(GetConferenceSessionResponseSchema, {
      conference: presentConference(context, uid, conference),
      detail: detailOf(context, session, broadcast, languages),
    });
  }

  function broadcasts(call: ApiRequest) {
    const { uid, session } = publishedSession(context, call);
    // Filter before paging, so that hidden broadcasts neither take up places on a page nor count
    // in its page info.
    const all = broadcastsOf(context, uid, session.sessionId).filter((broadcast) =>
      isForGuests(context, session, broadcast),
    );
    const { page, pageInfo } = cursorPage(all, wantedPage(call));
    const shown = page.map((broadcast) => withReplay(context, broadcast));
    return reply(ListConferenceSessionBroadcastsResponseSchema, {
      broadcasts: { broadcasts: shown, pageInfo },
    });
  }

  /** Sends the events of a broadcast, as long as the client may see the session. */
  const followSession = (socket: WebSocket, call: ApiRequest) =>
    onSocketMessage(
      socket,
      StreamConferenceSessionEventsRequestSchema,
      async ({ broadcastId: wantedId, afterSequence }) => {
        const open = publishedSession(context, call);
        const broadcast = shownBroadcast(context, call.uid, open, wantedId);
        // With no broadcast to follow, the connection closes normally and the client gets no
        // event.
        if (!broadcast) return socket.close(1000);
        // Don't check here whether guests may see the broadcast. After a rehearsal, guests who have followed it still
        // need its last event.
        const isLive = () => {
          // This runs in every round of the sending loop, before the events are read. If the
          // session may no longer be seen, the lookup throws and that round sends nothing.
          const { uid, session } = publishedSession(context, call);
          // Read the broadcast again by its id, because the one chosen above was picked while the
          // stream was opening. The fixed id also keeps the client on this broadcast when a newer
          // one begins.
          return chosenBroadcast(context, uid, session.sessionId, broadcast.broadcastId)!.live;
        };
        await sendBroadcastEvents(context, socket, broadcast, afterSequence, isLive);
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
        followSession,
      ],
    ],
  };
};
