/*
 * Polls the store every 250 ms on behalf of one websocket and turns the differences into numbered
 * events. The first round sends a full snapshot, and later rounds send only what has changed since
 * the round before.
 */
import { randomUUID } from 'node:crypto';
import { setTimeout as wait } from 'node:timers/promises';
import type { MessageInitShape } from '@bufbuild/protobuf';
import { WebSocket } from 'ws';
import type { RunEvent } from '#schema/agent/summary/v1/run_events_pb.ts';
import {
  SharedRecordingLiveEventSchema,
  SharedRecordingState,
  StreamShareLiveEventsRequestSchema,
} from '#schema/vorlane/sharing/v1/live_pb.ts';
import { ShareContentMode } from '#schema/vorlane/sharing/v1/share_link_pb.ts';
import { runIdOf } from '../collections.ts';
import { HttpError } from '../core/httpError.ts';
import { onSocketMessage, sendSocketMessage } from '../core/socketMessages.ts';
import type { Store } from '../store.ts';
import type { Links } from './links.ts';
import { liveContentOf, recordingStateOf } from './liveShare.ts';

type LiveEvent = MessageInitShape<typeof SharedRecordingLiveEventSchema>['event'];

const lookEveryMs = 250;

/** Returns the number of the last event that added a finished line or changed the speakers. */
const lastChangeIn = (events: RunEvent[]) =>
  events.findLast(({ event }) => event.case === 'asrFinal' || event.case === 'speakerMapUpdated')
    ?.sequence ?? 0n;

/**
 * Sends a guest the transcript and summary of a running recording, until the final summary is ready or the link ends.
 */
export const followShare = (store: Store, links: Links, socket: WebSocket, token: string) =>
  onSocketMessage(socket, StreamShareLiveEventsRequestSchema, async () => {
    // `open` throws for a link that has ended, which refuses the guest at the start. The loop uses
    // `find` instead, so a later end becomes an event.
    const { contentMode } = links.open(token).share;
    if (contentMode !== ShareContentMode.FOLLOW_RECORDING)
      throw new HttpError(404, 'SHARE_NOT_FOUND', 'The link leads to a finished moment');
    const streamId = randomUUID();
    let sequence = 0n;
    const send = (event: LiveEvent) => {
      // Counting before sending gives the first event the number 1, which the snapshot repeats in
      // its value.
      sequence += 1n;
      sendSocketMessage(socket, SharedRecordingLiveEventSchema, { streamId, sequence, event });
    };

    let sent = { state: SharedRecordingState.UNSPECIFIED, last: 0n };
    while (socket.readyState === WebSocket.OPEN) {
      // The link is read anew in each round, because it can be revoked or expire in the meantime.
      const link = links.find(token);
      if (!link) {
        send({ case: 'accessEnded', value: true });
        break;
      }
      const state = recordingStateOf(store, link);
      const last = lastChangeIn(store.runEvents.of(runIdOf(link.detail.moment!.id)).events);
      const isFirst = sequence === 0n;
      if (isFirst) {
        const content = liveContentOf(store, link);
        send({ case: 'snapshot', value: { streamId, sequence: 1n, state, ...content } });
      } else {
        // If the last change sent was 4 and a finished line gets the number 6, both updates go
        // out. An event 7 of another kind leaves `last` at 6, so nothing is sent.
        if (last > sent.last) {
          const { transcript, summary } = liveContentOf(store, link);
          send({ case: 'transcriptUpdate', value: { segments: transcript.segments } });
          send({ case: 'summaryUpdate', value: summary });
        }
        if (state !== sent.state) send({ case: 'stateChanged', value: state });
      }
      // This comes after the updates, so the guest has the last lines before `finalReady`. A
      // recording that is already complete gets a snapshot and then this event.
      if (state === SharedRecordingState.COMPLETED) {
        send({ case: 'finalReady', value: true });
        break;
      }
      sent = { state, last };
      await wait(lookEveryMs);
    }
    socket.close(1000);
  });
