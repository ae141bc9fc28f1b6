import type { RealtimeAudioFrame } from '#features/continuity/audioFrame.ts';
import type { ManagedRecording } from '#features/continuity/managedRecording.ts';
import { pcmBytesForSeconds } from '#features/continuity/pcm.ts';
import { type IsCurrent, recordingGuard } from '#features/recorderState/currentTake.ts';
import type { ConferenceRecordingTarget } from '#models/conferences/target.ts';
import type { RecordingIdentity } from '#models/moments/recordingIdentity.ts';
import type { CapturePath } from '../audio/capturePath.ts';
import type { NativeAudioClock } from '../audio/nativeClock.ts';
import { PcmFrameRingBuffer } from '../audio/ringBuffer.ts';
import { RealtimeAudioProgress } from '../events/audioProgress.ts';
import { ContinuitySnapshotTracker } from './snapshotTracker.ts';

/**
 * The clock of the captured sound: the browser's audio context, or its replacement if the phone's own recorder is used.
 */
export type CaptureContext = AudioContext | NativeAudioClock;

/** The attempts to restart live transcription while the recording continues without it. */
export interface SlowRecovery {
  /**
   * "waiting": the next attempt is planned, or waits for the network.
   * "connecting": an attempt is running.
   * "failing": the attempt has failed, and its capture is being closed. Until then, no other attempt may begin.
   * "tried": the attempt has connected, and succeeds when the service has received audio after `baseline`. A failed
   * attempt is in this stage, too, until `failAttempt` counts it.
   */
  stage: 'waiting' | 'connecting' | 'failing' | 'tried';
  /** Whether the recording of these attempts is still running. */
  readonly isCurrent: IsCurrent;
  /** Called when the capture has skipped to the live edge, or has failed to. */
  readonly onLiveEdge: (failure?: unknown) => void;
  timer?: ReturnType<typeof setTimeout>;
  /** The number of attempts that have failed although the device was online. */
  failures: number;
  /** When the next attempt is due, in milliseconds since the epoch. */
  dueAt: number;
  /** Set when the device was offline, so that the next attempt begins as soon as the network is back. */
  isOffline: boolean;
  /** The position of the audio at the live edge. */
  baseline?: { generation: bigint; segmentId: string; sequence: bigint; mediaEndMs: bigint };
}

/** Returns the state of a new transcription session. During a recording, one session may replace another. */
const newSession = () => ({
  id: '',
  traceId: '',
  /** The run that creates the summary. Empty until it is known. */
  runId: '',
  momentId: undefined as number | undefined,
  /** The data from which the service creates the moment. Without it, the session requests no summary. */
  identity: undefined as RecordingIdentity | undefined,
  /** The user who records, or undefined if nobody is signed in. */
  ownerId: undefined as number | undefined,
  /** The conference session that is recorded, or undefined in other recordings. */
  conference: undefined as { ownerId: number; target: ConferenceRecordingTarget } | undefined,
  /** The number of the last message from the service that was applied. */
  serverSequence: 0n,
  /** The last number that was given to a frame, or to the message that ends the session. */
  audioSequence: 0n,
});

const newCounters = () => ({
  /** Set when this page or an earlier one has sent START. The next socket then continues the session. */
  isEstablished: false,
  /** The frames after this number are sent again on the next socket. Undefined while the connection works. */
  resendMarker: undefined as bigint | undefined,
  capturedAudioMs: 0,
  /** Where the first frame of the session starts in the recording. Undefined before that frame. */
  audioOffsetMs: undefined as number | undefined,
  /** The number of the last frame that the service has received. */
  acknowledgedSequence: 0n,
  /** Where the unfinished line ends in the audio of the session, or 0 if there is none. */
  partialEndMs: 0,
  /** The audio segment to which the unfinished line belongs. */
  partialAudioSegmentId: '',
  droppedFrames: 0,
  /** Set when the transcript lacks some of the audio. */
  isAudioIncomplete: false,
  /** When the buffer of the socket became too full, or 0 if it isn't. */
  backpressureSince: 0,
  liveEdgeRestartAt: 0,
  isRestartSuppressionReported: false,
  automaticRestarts: 0,
});

const newConnection = () => ({
  socket: undefined as WebSocket | undefined,
  isConnecting: false,
  /** Set when START was sent on this socket. */
  isStarted: false,
  /** Starts the session on an open socket as soon as the first frame is captured. */
  deferredOpen: undefined as (() => void) | undefined,
  handshakeTimer: undefined as ReturnType<typeof setTimeout> | undefined,
  reconnectTimer: undefined as ReturnType<typeof setTimeout> | undefined,
  /** The number of attempts since the service last made progress. */
  reconnectAttempts: 0,
  /** Set until the socket opens. If the socket never opens, the network may block live connections. */
  isBlocked: false,
  isAttemptInFlight: false,
  /**
   * The last frame that was sent on this socket, in a managed recording. `pageRead` is set while the following frames
   * are being read from the database.
   */
  sentSequence: 0n,
  pageRead: undefined as object | undefined,
});

const newAudioPath = () => ({
  context: undefined as CaptureContext | undefined,
  source: undefined as MediaStreamAudioSourceNode | undefined,
  path: undefined as CapturePath | undefined,
  /** Set while captured frames are accepted. */
  isCapturing: false,
  finish: undefined as Promise<boolean> | undefined,
  healthMonitor: undefined as AbortController | undefined,
  /** Times in milliseconds since the epoch, or 0 for never. */
  capturedAt: 0,
  enqueuedAt: 0,
  sentAt: 0,
  /** Set when no sound has come in for some time, although the page was running. */
  isStalled: false,
  /** When the last frame was complete, as a value of `performance.now()`. */
  capturedUntil: 0,
  lastReport: '',
  capturedFrames: 0,
  /** The number of captured frames that were louder than silence. */
  audibleFrames: 0,
});

const newChannel = () => ({
  /**
   * "closed": nothing is captured or sent. "draining": nothing is captured any more, but the remaining frames are still
   * sent.
   */
  capturePhase: 'closed' as 'capturing' | 'draining' | 'closed',
  /** Set when live transcription of this recording has ended for good. */
  isTerminal: false,
  /** The recording, if the service manages it. */
  managed: undefined as ManagedRecording | undefined,
  snapshots: new ContinuitySnapshotTracker(),

  session: newSession(),
  counters: newCounters(),
  progress: new RealtimeAudioProgress(),

  /** The sample rate of the captured audio, in Hz. */
  sampleRate: 16_000,
  /** Frames that wait to be sent. */
  queue: [] as RealtimeAudioFrame[],
  /**
   * The newest audio, which may have to be sent again. Not used for managed recordings, because their frames are
   * stored.
   */
  recentAudio: new PcmFrameRingBuffer(pcmBytesForSeconds(16_000)),

  connection: newConnection(),
  /**
   * The number of times that this device has stored captured audio. If the number changes during a read, there are more
   * frames to read.
   */
  persistedBatches: 0,
  audio: newAudioPath(),
  slowRecovery: undefined as SlowRecovery | undefined,
  /**
   * Set while an interrupted recording is being continued. During this time, nothing else may skip to the live edge.
   */
  isRecovering: false,
  isSkippingToLiveEdge: false,
  /**
   * Set after an interruption of live transcription, until the position of new sound has been moved to the live edge.
   */
  isClockPending: false,
  /** Stops listening for the network and for the page becoming visible. */
  connectivity: undefined as AbortController | undefined,
});

/** The state of live transcription. There is only one recording at a time, so there is only one channel. */
export const channel = newChannel();

/**
 * Gives the next recording a new state, except for the values in `kept`. Stop timers and listeners before this call,
 * because they can't be reached afterwards.
 */
export function resetChannel(kept: Partial<typeof channel> = {}): void {
  Object.assign(channel, newChannel(), kept);
}

/**
 * Returns a function that tells whether the channel still belongs to the same recording. Create it before an `await`,
 * and call it afterwards.
 */
export function channelGuard(): IsCurrent {
  const isCurrent = recordingGuard();
  const { managed } = channel;
  return () => isCurrent() && channel.managed === managed;
}

/** Whether sound is being captured for live transcription. Only then is a lost connection restored. */
export const isTranscribing = (): boolean =>
  channel.capturePhase === 'capturing' && !channel.isTerminal;

/** Whether captured frames are still sent. After a stop, this is true until the remaining frames have been sent. */
export const isSendingSound = (): boolean =>
  channel.capturePhase !== 'closed' && !channel.isTerminal;

/** Returns the next number for a frame, or for the message that ends the session. */
export function nextAudioSequence(): bigint {
  channel.session.audioSequence += 1n;
  return channel.session.audioSequence;
}

/** Removes the audio path from the channel, and returns it to be closed. */
export function removeAudioPath() {
  const { audio } = channel;
  channel.audio = newAudioPath();
  return audio;
}
