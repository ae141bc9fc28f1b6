import type { DescMessage, Message, MessageShape } from '@bufbuild/protobuf';
import { fromJson, toJson } from '#schema/runtime.ts';
import {
  type RecordingAudioCursor,
  RecordingAudioCursorSchema,
  type RecordingAudioSegment,
  RecordingAudioSegmentSchema,
} from '#schema/vorlane/recording/v1/audio_pb.ts';
import {
  type RecordingControl,
  RecordingControlAction,
  RecordingControlSchema,
} from '#schema/vorlane/recording/v1/control_pb.ts';
import {
  type AttachRealtimeRecordingRequest,
  AttachRealtimeRecordingRequestSchema,
} from '#schema/vorlane/recording/v1/service_pb.ts';
import {
  type RealtimeTranscribeClientMessage,
  RealtimeTranscribeClientMessageSchema,
} from '#schema/vorlane/recording/v1/socket_pb.ts';
import {
  type RealtimeRecordingSnapshot,
  RealtimeRecordingSnapshotSchema,
  RecordingState,
} from '#schema/vorlane/recording/v1/state_pb.ts';
import type { StoredRecording } from './storedRecording.ts';

/** Why a stop was left to the uploaded recording. */
export type StopHandOffReason = 'attach_limit' | 'stalled' | 'tail_unavailable';

/** All that this device keeps of a recording, so that another page can go on with it. */
export interface KeptRecording {
  id: string;
  /** Proves to the service that this is the device that records. */
  token: string;
  /** In milliseconds since the epoch. */
  startedAt: number;
  /** The recording is stopped, not continued, when its page is lost. */
  endAfterPageLoss: boolean;
  /** For which generation the device may capture; 0 until the service grants one. */
  generation: bigint;
  segment: RecordingAudioSegment;
  /** The last frame that is stored on this device, and the samples of the segment up to it. */
  cursor: RecordingAudioCursor;
  sampleCount: number;
  /** How long the recording had lasted at `elapsedClockTime`, in milliseconds since the epoch. */
  elapsedMs?: number;
  elapsedClockTime?: number;
  /** How much has been recorded, in milliseconds, also while there was no live sound. */
  recordedMs?: number;
  /** When that was noted, in milliseconds since the epoch. */
  recordedAt?: number;
  /** The highest number that a frame or a control of this recording had on any connection. */
  transportSequence: bigint;
  snapshot?: RealtimeRecordingSnapshot;
  /** The first START, which all later ones repeat. */
  start?: RealtimeTranscribeClientMessage;
  momentId?: number;
  runId?: string;
  /** The moment of the recording, which was deleted. */
  orphanedMomentId?: number;
  /** Not sent yet, or sent without an answer: the same one is sent again. */
  pendingControl?: RecordingControl;
  pendingAttach?: AttachRealtimeRecordingRequest;
  liveTranscriptionOnly: boolean;
  captureRolloverSupported: boolean;
  /** What the user last asked for while it could not be agreed with the service. */
  captureIntent?: 'paused' | 'active';
  resumeFailures: number;

  stopRequested: boolean;
  /** Nothing more is captured, and what was is stored. */
  captureSealed: boolean;
  /** The service will not get every frame. */
  audioIncomplete: boolean;
  recoveryBlocked: boolean;
  stopRecoveryAttaches: number;
  stopRecoveryDurable?: RecordingAudioCursor;
  stopRecoveryHandOff?: { at: number; reason: StopHandOffReason };

  /** The recording is never continued; only its audio is taken care of. */
  recoveryOnly: boolean;
  backendMissing: boolean;
  pcmRecoveryDelivered: boolean;
  incompleteMediaRecovery: boolean;
}

const messages = {
  segment: RecordingAudioSegmentSchema,
  cursor: RecordingAudioCursorSchema,
  snapshot: RealtimeRecordingSnapshotSchema,
  start: RealtimeTranscribeClientMessageSchema,
  pendingControl: RecordingControlSchema,
  pendingAttach: AttachRealtimeRecordingRequestSchema,
  stopRecoveryDurable: RecordingAudioCursorSchema,
} satisfies Partial<Record<keyof KeptRecording, DescMessage>>;

type MessageName = keyof typeof messages;
const messageNames = Object.keys(messages) as MessageName[];

/** Makes the records of one recording. Of its messages only those that changed are turned into JSON again. */
export function recordMaker(): (kept: KeptRecording) => StoredRecording {
  const made: Partial<Record<MessageName, { message: Message; json: unknown }>> = {};
  const jsonOf = (name: MessageName, message: Message): unknown => {
    if (made[name]?.message !== message)
      made[name] = { message, json: toJson(messages[name] as DescMessage, message) };
    return made[name]!.json;
  };
  return (kept) => {
    const record: StoredRecording = {
      ...kept,
      generation: String(kept.generation),
      transportSequence: String(kept.transportSequence),
    };
    for (const name of messageNames) {
      const message = kept[name];
      if (message) record[name] = jsonOf(name, message);
    }
    return record;
  };
}

/** Reads a stored recording; what older versions did not store follows from the rest. Fails when it is damaged. */
export function fromRecord(record: StoredRecording, endsAfterPageLoss: boolean): KeptRecording {
  const message = <Name extends keyof typeof messages>(name: Name) =>
    record[name] === undefined
      ? undefined
      : (fromJson(messages[name] as DescMessage, record[name], { lenient: true }) as MessageShape<
          (typeof messages)[Name]
        >);
  const flag = (name: keyof KeptRecording, otherwise = false) =>
    typeof record[name] === 'boolean' ? record[name] : otherwise;
  const number = (name: keyof KeptRecording) =>
    typeof record[name] === 'number' ? record[name] : undefined;
  const required = <Part>(part: Part | undefined): Part => {
    if (part === undefined) throw new Error('Stored recording is damaged');
    return part;
  };

  const cursor = required(message('cursor'));
  const start = message('start');
  const pendingControl = message('pendingControl');
  const stopRequested = flag(
    'stopRequested',
    pendingControl?.action === RecordingControlAction.STOP,
  );
  const captureSealed = flag('captureSealed');
  const snapshot = message('snapshot');
  const wasStopping = stopRequested || snapshot?.state === RecordingState.STOPPING;
  const orphanedMomentId = number('orphanedMomentId');
  return {
    id: record.id,
    token: record.token,
    startedAt: required(number('startedAt')),
    endAfterPageLoss: flag('endAfterPageLoss', endsAfterPageLoss),
    generation: BigInt((record.generation as string | undefined) ?? 0),
    segment: required(message('segment')),
    cursor,
    sampleCount: number('sampleCount') ?? 0,
    elapsedMs: number('elapsedMs'),
    elapsedClockTime: number('elapsedClockTime'),
    recordedMs: number('recordedMs'),
    recordedAt: number('recordedAt'),
    transportSequence: BigInt((record.transportSequence as string | undefined) ?? cursor.sequence),
    snapshot,
    start,
    momentId: number('momentId'),
    runId: record.runId as string | undefined,
    orphanedMomentId,
    pendingControl,
    pendingAttach: message('pendingAttach'),
    liveTranscriptionOnly: flag(
      'liveTranscriptionOnly',
      start?.recordingContext?.liveTranscriptionOnly,
    ),
    captureRolloverSupported: flag('captureRolloverSupported'),
    captureIntent: record.captureIntent as KeptRecording['captureIntent'],
    resumeFailures: number('resumeFailures') ?? 0,
    stopRequested,
    captureSealed,
    // The page was lost in the middle of the stop.
    audioIncomplete: flag('audioIncomplete') || (wasStopping && !captureSealed),
    recoveryBlocked: flag('recoveryBlocked'),
    stopRecoveryAttaches: number('stopRecoveryAttaches') ?? 0,
    stopRecoveryDurable: message('stopRecoveryDurable'),
    stopRecoveryHandOff: record.stopRecoveryHandOff as KeptRecording['stopRecoveryHandOff'],
    recoveryOnly: flag('recoveryOnly', orphanedMomentId !== undefined),
    backendMissing: flag('backendMissing'),
    pcmRecoveryDelivered: flag('pcmRecoveryDelivered'),
    incompleteMediaRecovery: flag('incompleteMediaRecovery'),
  };
}
