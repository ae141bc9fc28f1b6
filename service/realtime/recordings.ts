import { createHash } from 'node:crypto';
import { timestampNow } from '@bufbuild/protobuf/wkt';
import {
  RealtimeFinalizationSchema,
  RealtimeFinalizationState,
  RunSchema,
} from '#schema/agent/summary/v1/run_pb.ts';
import { RunStatus } from '#schema/agent/summary/v1/run_progress_pb.ts';
import { RunSpeakerMapSchema } from '#schema/agent/summary/v1/speaker_map_pb.ts';
import { create } from '#schema/runtime.ts';
import { MomentStatus, MomentType } from '#schema/vorlane/moment/v1/moment_pb.ts';
import type { RecordingControl } from '#schema/vorlane/recording/v1/control_pb.ts';
import { RecordingConnectionState } from '#schema/vorlane/recording/v1/connection_pb.ts';
import {
  type GetRealtimeRecordingResponse,
  GetRealtimeRecordingResponseSchema,
} from '#schema/vorlane/recording/v1/service_pb.ts';
import type { RealtimeTranscribeClientMessage } from '#schema/vorlane/recording/v1/socket_pb.ts';
import {
  type RealtimeRecordingSnapshot,
  RecordingState,
} from '#schema/vorlane/recording/v1/state_pb.ts';
import type { Ground } from '../ground/calls.ts';
import { required } from '../ground/messages.ts';
import { Refusal } from '../ground/refusal.ts';
import { changeMoment } from '../moments/changeMoment.ts';
import { createMoment } from '../moments/createMoment.ts';
import { sampleSpeakers } from '../sample/speech.ts';
import { fileTranscript } from '../summary/results.ts';
import { linesIn } from '../summary/runEvents.ts';
import { Listener } from './listener.ts';
import { carryOut, firstSnapshot, hasEnded, isNextAudio } from './recordingState.ts';

/** The recorder learns about once a second how far it was heard. */
const framesPerReport = 5n;

/** Begins recordings, keeps their state, and makes moments of them in the end. */
export class Recordings {
  readonly #tokens;
  readonly #listeners = new Map<string, Listener>();

  constructor(private readonly ground: Ground) {
    this.#tokens = ground.state.table<{ uid: number; proof: string }>('capture_token');
  }

  /** The state of a recording, for the device that began it and for no other. */
  stateFor(uid: number, id: string, captureToken: string) {
    const { shelves, state } = this.ground;
    const recording = shelves.recordings.get(uid, id);
    if (this.#tokens.get(id)?.proof === state.sign(captureToken)) return recording.snapshot!;
    throw new Refusal(403, 'RECORDING_CAPTURE_TOKEN_INVALID', 'Another device records this');
  }

  /** Listens to a recording that a device begins, or goes on with after a lost connection. */
  listen(uid: number, start: RealtimeTranscribeClientMessage) {
    const { recordingContext: context, sessionId, captureToken } = start;
    const { shelves } = this.ground;
    if (!context) throw new Refusal(400, 'RECORDING_REQUIRED', 'Every recording is managed here');
    if (!shelves.recordings.find(uid, sessionId)) this.#begin(uid, start);
    else if (this.stateFor(uid, sessionId, captureToken).generation !== context.generation) {
      throw new Refusal(409, 'RECORDING_TAKEN_OVER', 'Another page goes on with the recording');
    }
    const { snapshot, momentId, runId } = shelves.recordings.get(uid, sessionId);
    const { recording, generation } = snapshot!;
    const listener = new Listener(this.ground, uid, sessionId, runId);
    this.#listeners.get(sessionId)?.told.end();
    this.#listeners.set(sessionId, listener);
    const connection = { recording, generation, state: RecordingConnectionState.CONNECTED };
    listener.tell({ case: 'captureGrant', value: { recording, generation } });
    listener.tell({ case: 'recordingState', value: snapshot! });
    listener.tell({ case: 'recordingConnection', value: connection });
    listener.tell({ case: 'momentCreated', value: { momentId: BigInt(momentId!) } });
    listener.tell({ case: 'summaryRun', value: shelves.runs.get(uid, runId) });
    return listener;
  }

  #begin(uid: number, start: RealtimeTranscribeClientMessage) {
    const { sessionId, title, managedMomentIdempotencyKey, managedMomentOccurredAt } = start;
    const { shelves, state } = this.ground;
    shelves.recordings.expectFree(uid, sessionId);
    const about = {
      title,
      type: MomentType.CONVERSATION,
      status: MomentStatus.PENDING,
      occurredAt: managedMomentOccurredAt,
    };
    const moment = createMoment(this.ground, uid, about, [], managedMomentIdempotencyKey);
    const runId = `run-${moment.id}`;
    const startedAt = timestampNow();
    const run = create(RunSchema, {
      runId,
      sessionId,
      documentId: `document-${moment.id}`,
      status: RunStatus.RUNNING,
      realtimeFinalization: { state: RealtimeFinalizationState.RECEIVING },
      speakerMapRevision: 1n,
      startedAt,
      createdAt: startedAt,
    });
    shelves.runs.put(uid, runId, run);
    const map = create(RunSpeakerMapSchema, { revision: 1n, speakers: sampleSpeakers });
    shelves.speakerMaps.put(uid, runId, map);
    changeMoment(shelves, uid, moment.id, { summaryRunId: runId });
    this.#tokens.put(sessionId, { uid, proof: state.sign(start.captureToken) });
    const snapshot = firstSnapshot(start.recordingContext!);
    const recording = { snapshot, momentId: moment.id, runId };
    const message = create(GetRealtimeRecordingResponseSchema, recording);
    shelves.recordings.put(uid, sessionId, message);
  }

  /** Takes the next audio. What came before, or does not follow, is not taken: the device sends it again. */
  hear(uid: number, { sessionId, audio, recordingAudio }: RealtimeTranscribeClientMessage) {
    const { shelves } = this.ground;
    const recording = shelves.recordings.get(uid, sessionId);
    const snapshot = recording.snapshot!;
    const { cursor, payloadSha256 } = recordingAudio!;
    if (!createHash('sha256').update(audio).digest().equals(payloadSha256)) {
      throw new Refusal(400, 'RECORDING_AUDIO_DAMAGED', 'The audio is not what was captured');
    }
    if (!isNextAudio(snapshot, recordingAudio!)) return;
    const watermarks = { ...snapshot.watermarks!, durableAudio: cursor, confirmedAudio: cursor };
    const heardNow = { ...snapshot, watermarks };
    shelves.recordings.put(uid, sessionId, { ...recording, snapshot: heardNow });
    const listener = this.#listeners.get(sessionId);
    listener?.hear(audio, snapshot.audioSegment!, Number(cursor!.mediaEndMs));
    if (cursor!.sequence % framesPerReport === 0n) {
      listener?.tell({ case: 'recordingState', value: heardNow });
    }
  }

  /** Seals a stop whose device could not send all of its audio. */
  stopIncomplete(uid: number, { sessionId, recordingControl }: RealtimeTranscribeClientMessage) {
    const current = this.ground.shelves.recordings.get(uid, sessionId).snapshot!;
    const watermarks = { ...current.watermarks!, fullRecordingRecoveryRequired: true };
    this.control(uid, { ...current, watermarks }, required(recordingControl, 'control'));
  }

  control(uid: number, current: RealtimeRecordingSnapshot, wanted: RecordingControl) {
    const outcome = carryOut(current, wanted);
    if (outcome.snapshot !== current) this.change(uid, outcome.snapshot);
    return outcome;
  }

  /** Keeps a new state, and tells it to the recorder and to whoever follows. */
  change(uid: number, snapshot: RealtimeRecordingSnapshot) {
    const { shelves, runEvents } = this.ground;
    const id = snapshot.recording!.recordingId;
    const recording = { ...shelves.recordings.get(uid, id), snapshot };
    shelves.recordings.put(uid, id, recording);
    const event = { case: 'recordingState' as const, value: snapshot };
    runEvents.add(uid, recording.runId, event);
    this.#listeners.get(id)?.tell(event);
    if (hasEnded(snapshot)) this.#end(uid, recording);
  }

  #end(uid: number, { snapshot, momentId, runId }: GetRealtimeRecordingResponse) {
    const { shelves, runEvents, processor } = this.ground;
    const { recording, state, captureBoundary, watermarks } = snapshot!;
    const listener = this.#listeners.get(recording!.recordingId);
    this.#listeners.delete(recording!.recordingId);
    const run = shelves.runs.get(uid, runId);
    if (state === RecordingState.CANCELLED) {
      // Only who has recorded nothing cancels.
      shelves.moments.delete(uid, momentId!);
      shelves.runs.put(uid, runId, { ...run, status: RunStatus.CANCELLED });
      runEvents.add(uid, runId, { case: 'sessionCancelled', value: {} });
      return;
    }
    listener?.end();
    const realtimeFinalization = create(RealtimeFinalizationSchema, {
      state: RealtimeFinalizationState.ACCEPTED,
    });
    shelves.runs.put(uid, runId, { ...run, realtimeFinalization });
    changeMoment(shelves, uid, momentId!, {
      durationSec: Math.ceil(Number(captureBoundary?.mediaEndMs) / 1000),
      realtimeFinalizationAccepted: true,
    });
    const segments = linesIn(runEvents.of(runId).events);
    // What the live audio lacks is written down when the recording itself arrives.
    if (segments.length > 0 || !watermarks?.fullRecordingRecoveryRequired) {
      fileTranscript(shelves, uid, momentId!, runId, segments);
      processor.begin(uid, momentId!);
    }
    listener?.tell({ case: 'summaryRun', value: shelves.runs.get(uid, runId) });
    listener?.told.end();
    runEvents.add(uid, runId, { case: 'sessionCompleted', value: {} });
  }
}
