import type {
  RecordingAudioCursor,
  RecordingAudioSegment,
} from '#schema/vorlane/recording/v1/audio_pb.ts';
import type { RecordingControl } from '#schema/vorlane/recording/v1/control_pb.ts';
import type { AttachRealtimeRecordingRequest } from '#schema/vorlane/recording/v1/service_pb.ts';
import type { RealtimeTranscribeClientMessage } from '#schema/vorlane/recording/v1/socket_pb.ts';
import type { RealtimeRecordingSnapshot } from '#schema/vorlane/recording/v1/state_pb.ts';

/** A position in the live sound: the end of a frame, or the start of a segment. */
export interface SoundPosition {
  segment: RecordingAudioSegment;
  /** The last frame before the position. Its number is 0 at the start of the segment. */
  cursor: RecordingAudioCursor;
  /** The number of samples in the segment up to the position. */
  sampleCount: number;
}

/** How much this device has captured. The position is that of the last frame that is stored on the device. */
interface CaptureProgress extends SoundPosition {
  /** The highest number of any frame or control so far, over all connections. */
  transportSequence: bigint;
  /** How long the recording had lasted at `elapsedClockTime`, including pauses. */
  elapsedMs?: number;
  elapsedClockTime?: number;
  /** How much has been recorded, without pauses. Includes sound that was never sent live. */
  recordedMs?: number;
  /** When `recordedMs` was noted, in milliseconds since the epoch. */
  recordedAt?: number;
  /** Set when nothing more is captured, and all captured frames are stored. */
  captureSealed: boolean;
  /** Set when some frames will never reach the service. */
  audioIncomplete: boolean;
}

/** What the service has said about the recording. */
interface ServiceState {
  /** Increases each time a page is attached to the recording. 0 before the service knows the recording. */
  generation: bigint;
  snapshot?: RealtimeRecordingSnapshot;
  momentId?: number;
  runId?: string;
  liveTranscriptionOnly: boolean;
  captureRolloverSupported: boolean;
}

/** Requests that aren't confirmed yet. The service may have received them, so they are sent again unchanged. */
interface PendingRequests {
  pendingControl?: RecordingControl;
  pendingAttach?: AttachRealtimeRecordingRequest;
  /** Whether the user last chose to pause or to record. Set until the service has confirmed this choice. */
  captureIntent?: 'paused' | 'active';
}

/** The reason why a stopped recording sends its missing audio only with the upload. */
export type StopHandOffReason = 'attach_limit' | 'stalled' | 'tail_unavailable';

/** How far the end of the recording has come. `statusOf` tells what these fields mean together. */
interface StopProgress {
  stopRequested: boolean;
  /** How many attempts to continue the recording have failed in a row. After too many, the recording is stopped. */
  resumeFailures: number;
  /** How many connections were opened for the stop without progress, and the audio that the service had before them. */
  stopRecoveryAttaches: number;
  stopRecoveryDurable?: RecordingAudioCursor;
  stopRecoveryHandOff?: { at: number; reason: StopHandOffReason };
  /** Set when the service has refused to end the recording. */
  recoveryBlocked: boolean;
}

/** An archived recording is never continued. Only its sound on this device is saved. */
interface Archive {
  /** Whether the recording is archived. */
  recoveryOnly: boolean;
  /** Set when the service no longer knows the recording. */
  backendMissing: boolean;
  /** The moment of the recording, if the user has deleted it. */
  orphanedMomentId?: number;
  /** Set when the copy of the sound lacked a part, so that the live audio has to be uploaded, too. */
  incompleteMediaRecovery: boolean;
  /** Set when the live audio no longer has to be uploaded. */
  pcmRecoveryDelivered: boolean;
}

/** Everything that this device stores about a recording, so that another page can continue it. */
export interface KeptRecording
  extends CaptureProgress, ServiceState, PendingRequests, StopProgress, Archive {
  id: string;
  /** A secret that proves to the service that this device makes the recording. */
  token: string;
  /** In milliseconds since the epoch. */
  startedAt: number;
  /** Whether the recording is ended when its page is lost, instead of being continued. */
  endAfterPageLoss: boolean;
  /** The first START message. Later connections repeat it. */
  start?: RealtimeTranscribeClientMessage;
}
