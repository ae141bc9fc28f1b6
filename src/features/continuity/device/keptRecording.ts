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

/** The reason why a stopped recording sends its missing audio only with the upload. */
export type StopHandOffReason = 'attach_limit' | 'stalled' | 'tail_unavailable';

/** Everything that this device stores about a recording, so that another page can continue it. */
export interface KeptRecording {
  id: string;
  /** A secret that proves to the service that this device makes the recording. */
  token: string;
  /** In milliseconds since the epoch. */
  startedAt: number;
  /** Whether the recording is ended when its page is lost, instead of being continued. */
  endAfterPageLoss: boolean;
  /** Increases each time a page is attached to the recording. 0 before the service knows the recording. */
  generation: bigint;
  segment: RecordingAudioSegment;
  /** The position of the last frame that is stored on this device, and the number of samples in its segment so far. */
  cursor: RecordingAudioCursor;
  sampleCount: number;
  /** How long the recording had lasted at `elapsedClockTime`, including pauses. */
  elapsedMs?: number;
  elapsedClockTime?: number;
  /** How much has been recorded, without pauses. Includes sound that was never sent live. */
  recordedMs?: number;
  /** When `recordedMs` was noted, in milliseconds since the epoch. */
  recordedAt?: number;
  /** The highest number of any frame or control so far, over all connections. */
  transportSequence: bigint;
  snapshot?: RealtimeRecordingSnapshot;
  /** The first START message. Later connections repeat it. */
  start?: RealtimeTranscribeClientMessage;
  momentId?: number;
  runId?: string;
  /** The moment of the recording, if the user has deleted it. */
  orphanedMomentId?: number;
  /**
   * `pendingControl` and `pendingAttach` are requests that aren't confirmed yet. The service may have received them, so
   * they are sent again unchanged.
   */
  pendingControl?: RecordingControl;
  pendingAttach?: AttachRealtimeRecordingRequest;
  liveTranscriptionOnly: boolean;
  captureRolloverSupported: boolean;
  /** Whether the user last chose to pause or to record. Set until the service has confirmed this choice. */
  captureIntent?: 'paused' | 'active';
  resumeFailures: number;

  stopRequested: boolean;
  /** Set when nothing more is captured, and all captured frames are stored. */
  captureSealed: boolean;
  /** Set when some frames will never reach the service. */
  audioIncomplete: boolean;
  recoveryBlocked: boolean;
  stopRecoveryAttaches: number;
  stopRecoveryDurable?: RecordingAudioCursor;
  stopRecoveryHandOff?: { at: number; reason: StopHandOffReason };

  /** Set when the recording is never continued. Its audio on this device is still uploaded. */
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

/** Returns a function that creates the stored record of a recording, and converts only changed messages to JSON. */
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

/**
 * Reads a stored recording, and fills in fields that older versions didn't store. Keeps those of newer versions. Throws
 * if the record is damaged.
 */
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
    ...record,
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
    // If the page was lost during the stop, its last sound may be missing.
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
