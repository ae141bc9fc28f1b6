import { createHash, randomUUID } from 'node:crypto';
import { setTimeout as wait } from 'node:timers/promises';
import { timestampFromMs, timestampNow } from '@bufbuild/protobuf/wkt';
import type { WebSocket } from 'ws';
import { RealtimeFinalizationState } from '#schema/agent/summary/v1/run_pb.ts';
import { create } from '#schema/runtime.ts';
import type { RecordingAudioCursor } from '#schema/vorlane/recording/v1/audio_pb.ts';
import { RecordingConnectionState } from '#schema/vorlane/recording/v1/connection_pb.ts';
import {
  type RecordingControl,
  RecordingControlAction,
  RecordingControlPhase,
  RecordingControlSchema,
  RecordingOperationSchema,
  RecordingPauseReason,
} from '#schema/vorlane/recording/v1/control_pb.ts';
import {
  type AttachRealtimeRecordingRequest,
  type HeartbeatRealtimeRecordingRequest,
} from '#schema/vorlane/recording/v1/service_pb.ts';
import type { RealtimeTranscribeClientMessage } from '#schema/vorlane/recording/v1/socket_pb.ts';
import {
  type RealtimeRecordingSnapshot,
  RecordingCapturePresenceSchema,
  RecordingState,
} from '#schema/vorlane/recording/v1/state_pb.ts';
import type { ServiceContext } from '../controller.ts';
import { Collection } from '../core/collection.ts';
import { HttpError } from '../core/httpError.ts';
import { required } from '../core/messages.ts';
import { keepLiveSound } from '../moments/liveSound.ts';
import { beginRecording } from './beginRecording.ts';
import { endRecording } from './endRecording.ts';
import { LiveRecordings } from './liveRecordings.ts';
import {
  applyControl,
  givenUp,
  hasArrived,
  hasEnded,
  isForgotten,
  isNewAudio,
  needsUpload,
  takenOver,
} from './recordingState.ts';
import type { Message } from './sampleTranscriber.ts';

/** The device gets a report about the received audio after this number of frames, which is about once a second. */
const framesPerReport = 5n;
/** How long the service waits for the last audio after the device has paused or stopped the recording. */
const arrivalMs = 3000;
const presenceMs = 60_000;

/** What the service stores about the device that records. Clients never get this. */
interface Device {
  uid: number;
  proof: string;
  /** The id of the request by which a page last took over the recording. */
  attachedBy?: string;
}

/** Receives recordings, stores their state and sound, and turns them into moments when they end. */
export class Recordings {
  readonly #devices;
  readonly #receipts;
  readonly #live;

  constructor(private readonly context: ServiceContext) {
    const { state } = context;
    this.#live = new LiveRecordings(context);
    this.#devices = state.table<Device>('capture_token');
    this.#receipts = new Collection(state, 'recording_operation', RecordingOperationSchema);
  }

  /** Returns the state of a recording. Throws if the token is not that of the device that began the recording. */
  stateFor(uid: number, id: string, captureToken: string) {
    const { collections, state } = this.context;
    const recording = collections.recordings.get(uid, id);
    if (this.#devices.get(id)?.proof === state.sign('recording device', captureToken))
      return recording.snapshot!;
    throw new HttpError(
      403,
      'RECORDING_CAPTURE_TOKEN_INVALID',
      'The token is not that of the recording device',
    );
  }

  /** Returns the receipt for a control, or undefined if the control has not been carried out. */
  receiptFor(
    uid: number,
    { recording, lastOperation: last }: RealtimeRecordingSnapshot,
    operationId: string,
    phase: RecordingControlPhase,
  ) {
    const isLast = last?.operationId === operationId && last.phase === phase;
    if (isLast) return last;
    return this.#receipts.find(uid, `${recording!.recordingId} ${operationId} ${phase}`);
  }

  /** Connects a device that begins a recording, or continues it after a lost connection. */
  connect(uid: number, start: RealtimeTranscribeClientMessage, socket: WebSocket) {
    const { recordingContext: context, sessionId: id, captureToken } = start;
    const { collections, state } = this.context;
    if (!context) throw new HttpError(400, 'RECORDING_REQUIRED', 'The request has no recording');
    if (!collections.recordings.find(uid, id)) {
      collections.recordings.expectFree(uid, id);
      state.transact(() => {
        this.#devices.put(id, { uid, proof: state.sign('recording device', captureToken) });
        beginRecording(this.context, uid, start);
      });
    }
    const { generation } = this.stateFor(uid, id, captureToken);
    // If the first response was lost, the device doesn't know its generation yet.
    const isCurrent =
      context.generation === generation || (!context.generation && generation === 1n);
    if (!isCurrent) {
      throw new HttpError(409, 'RECORDING_TAKEN_OVER', 'Another page has taken over the recording');
    }
    this.#live.get(uid, id).recorder.connect(socket, this.#currentState(uid, id));
  }

  /** Returns messages with the current state, for a device that has just connected. */
  #currentState(uid: number, id: string): Message[] {
    const { collections } = this.context;
    const { snapshot, momentId, runId } = collections.recordings.get(uid, id);
    const { recording, generation, stateRevision } = snapshot!;
    const state = RecordingConnectionState.CONNECTED;
    const connection = { recording, generation, stateRevision, state };
    const { revision, ...speakers } = collections.speakerMaps.get(uid, runId);
    const map = { ...speakers, $typeName: undefined, recording, speakerMapRevision: revision };
    return [
      { case: 'captureGrant', value: { recording, generation } },
      { case: 'recordingState', value: snapshot! },
      { case: 'recordingConnection', value: connection },
      { case: 'momentCreated', value: { momentId: BigInt(momentId!) } },
      { case: 'summaryRun', value: collections.runs.get(uid, runId) },
      { case: 'recordingSpeakerMap', value: map },
    ];
  }

  /**
   * Stores and transcribes the next audio. Throws after a gap, so that the device reconnects and sends the missing
   * audio.
   */
  receive(uid: number, message: RealtimeTranscribeClientMessage) {
    const { sessionId: id, sequence, audio, recordingAudio } = message;
    const { collections, objects } = this.context;
    const recording = collections.recordings.get(uid, id);
    const snapshot = recording.snapshot!;
    const { cursor, payloadSha256 } = required(recordingAudio, 'recording audio');
    if (!createHash('sha256').update(audio).digest().equals(payloadSha256)) {
      throw new HttpError(400, 'RECORDING_AUDIO_DAMAGED', 'The audio does not match its hash');
    }
    if (!isNewAudio(snapshot, recordingAudio!)) return;
    const { durableAudio } = snapshot.watermarks!;
    const isNext = cursor!.sequence === durableAudio!.sequence + 1n;
    if (!isNext && !snapshot.liveTranscriptionOnlyEnabled) {
      throw new HttpError(409, 'RECORDING_AUDIO_MISSING', 'There is a gap before this audio');
    }
    const segment = snapshot.audioSegment!;
    const watermarks = { ...snapshot.watermarks!, durableAudio: cursor, confirmedAudio: cursor };
    const received = { ...snapshot, watermarks, updatedAt: timestampNow() };
    const silentMs = this.#live.transact(uid, id, ({ transcriber }) => {
      keepLiveSound(objects, [uid, recording.momentId!], segment, cursor!.sequence, audio);
      collections.recordings.put(uid, id, { ...recording, snapshot: received });
      return transcriber.transcribe(audio, segment, Number(cursor!.mediaEndMs));
    });
    if (cursor!.sequence % framesPerReport === 0n) {
      const { recorder } = this.#live.get(uid, id);
      const value = { acknowledgedSequence: sequence, acceptedAudioMs: cursor!.mediaEndMs };
      recorder.send({ case: 'audioProgress', value });
      recorder.send({ case: 'recordingState', value: received });
    }
    const { enabled, timeoutSeconds = 0 } = snapshot.silencePolicy ?? {};
    const isSilent = enabled && timeoutSeconds > 0 && silentMs >= timeoutSeconds * 1000;
    if (isSilent && snapshot.state === RecordingState.ACTIVE) this.#pauseForSilence(uid, received);
  }

  /** Asks the device to pause, because nobody speaks. */
  #pauseForSilence(uid: number, snapshot: RealtimeRecordingSnapshot) {
    const { recording, stateRevision, generation } = snapshot;
    const pause = create(RecordingControlSchema, {
      recording,
      operationId: randomUUID(),
      expectedStateRevision: stateRevision,
      generation,
      action: RecordingControlAction.PAUSE,
      phase: RecordingControlPhase.REQUEST,
      pauseReason: RecordingPauseReason.SILENCE,
    });
    this.#carryOut(uid, snapshot, pause);
  }

  /** Completes the stop of a recording whose device could not send all of its audio. */
  stopIncomplete(uid: number, { sessionId, recordingControl }: RealtimeTranscribeClientMessage) {
    const current = this.context.collections.recordings.get(uid, sessionId).snapshot!;
    const watermarks = { ...current.watermarks!, ...needsUpload };
    this.#carryOut(uid, { ...current, watermarks }, required(recordingControl, 'control'));
  }

  /** Carries out a control of the device, such as a pause. A repeated control gets the same receipt. */
  async control(uid: number, captureToken: string, control: RecordingControl) {
    const { recordingId: id } = required(control.recording, 'recording');
    // Check the token before waiting.
    this.stateFor(uid, id, captureToken);
    const isSeal = control.phase === RecordingControlPhase.CAPTURE_SEALED;
    if (isSeal && control.boundary) await this.#waitForAudio(uid, id, control.boundary);
    return this.#carryOut(uid, this.stateFor(uid, id, captureToken), control);
  }

  /** Waits for the audio up to the given position, as long as the device is connected. */
  async #waitForAudio(uid: number, id: string, boundary: RecordingAudioCursor) {
    const { recordings } = this.context.collections;
    for (let waited = 0; waited < arrivalMs; waited += 50) {
      const isComplete = hasArrived(recordings.get(uid, id).snapshot!, boundary);
      if (isComplete || !this.#live.recorderOf(id)?.isConnected) return;
      await wait(50);
    }
  }

  #carryOut(uid: number, current: RealtimeRecordingSnapshot, control: RecordingControl) {
    const operation = this.receiptFor(uid, current, control.operationId, control.phase);
    if (operation) return { snapshot: current, operation };
    const outcome = applyControl(current, control);
    if (outcome.snapshot === current) return outcome;
    const { recording, lastOperation: last } = current;
    this.#saveState(uid, outcome.snapshot, () => {
      // The state holds only the last receipt, so store the previous one.
      const key = `${recording!.recordingId} ${last?.operationId} ${last?.phase}`;
      if (last) this.#receipts.put(uid, key, last);
    });
    return outcome;
  }

  /** Lets a page continue the recording of a page that was lost. A repeated request gets the same response. */
  attach(uid: number, request: AttachRealtimeRecordingRequest) {
    const { recording, operationId, captureToken, expectedStateRevision } = request;
    const { recordingId: id } = required(recording, 'recording');
    const current = this.stateFor(uid, id, captureToken);
    const device = this.#devices.get(id)!;
    if (operationId && device.attachedBy === operationId) return current;
    const snapshot = takenOver(current, expectedStateRevision);
    this.#live.recorderOf(id)?.close();
    this.#saveState(uid, snapshot, () =>
      this.#devices.put(id, { ...device, attachedBy: operationId }),
    );
    return snapshot;
  }

  /** Stores a heartbeat of the device. */
  notePresence(uid: number, request: HeartbeatRealtimeRecordingRequest) {
    const { generation, captureToken, sequence, state, deviceLabel, inputLabel } = request;
    const { recordingId: id } = required(request.recording, 'recording');
    const current = this.stateFor(uid, id, captureToken);
    const capturePresence = create(RecordingCapturePresenceSchema, {
      generation: BigInt(generation),
      revision: (current.capturePresence?.revision ?? 0n) + 1n,
      heartbeatSequence: sequence,
      state,
      deviceLabel,
      inputLabel,
      lastHeartbeatAt: timestampNow(),
      expiresAt: timestampFromMs(Date.now() + presenceMs),
    });
    const { recordings } = this.context.collections;
    const snapshot = { ...current, capturePresence };
    recordings.put(uid, id, { ...recordings.get(uid, id), snapshot });
    return capturePresence;
  }

  /** Ends recordings whose devices have sent nothing for a week. Their sound can still be uploaded later. */
  endForgotten() {
    const { runs, recordings } = this.context.collections;
    const state = RealtimeFinalizationState.RECEIVING;
    for (const { uid, item } of runs.with({ realtimeFinalization: { state } })) {
      const { snapshot } = recordings.find(uid, item.sessionId) ?? {};
      if (snapshot && isForgotten(snapshot)) this.#saveState(uid, givenUp(snapshot), () => {});
    }
  }

  /** Stores a new state of a recording, and sends it to the device and to everybody who follows the recording. */
  #saveState(uid: number, snapshot: RealtimeRecordingSnapshot, saveMore: () => void) {
    const { collections, runEvents } = this.context;
    const id = snapshot.recording!.recordingId;
    const recording = { ...collections.recordings.get(uid, id), snapshot };
    this.#live.transact(uid, id, ({ recorder, transcriber }) => {
      saveMore();
      collections.recordings.put(uid, id, recording);
      const event = { case: 'recordingState' as const, value: snapshot };
      runEvents.add(uid, recording.runId, event);
      recorder.send(event);
      if (!hasEnded(snapshot)) return;
      transcriber.end();
      recorder.send({ case: 'summaryRun', value: endRecording(this.context, uid, recording) });
    });
    if (hasEnded(snapshot)) this.#live.end(id);
  }
}
