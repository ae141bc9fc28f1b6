import type { DescMessage, Message } from '@bufbuild/protobuf';
import { fromJson, toJson } from '#schema/runtime.ts';
import {
  type RecordingAudioCursor,
  RecordingAudioCursorSchema,
  type RecordingAudioSegment,
  RecordingAudioSegmentSchema,
} from '#schema/vorlane/recording/v1/audio_pb.ts';
import {
  type RecordingControl,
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

/** Converts the messages of a stored recording from JSON. Throws if one of them is damaged. */
export function messagesOf(record: StoredRecording): Partial<Pick<KeptRecording, MessageName>> {
  const stored = messageNames.filter((name) => record[name] !== undefined);
  const read = (name: MessageName) =>
    fromJson(messages[name] as DescMessage, record[name], { lenient: true });
  return Object.fromEntries(stored.map((name) => [name, read(name)]));
}
