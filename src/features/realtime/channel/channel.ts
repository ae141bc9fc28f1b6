import type { ConferenceRecordingTarget } from '#models/conferences/target.ts';
import { type IsCurrent, recordingGuard } from '#features/recorderState/currentTake.ts';
import type { RecordingIdentity } from '#models/moments/recordingIdentity.ts';
import { RealtimeAudioProgress } from '../events/audioProgress.ts';
import type { RealtimeAudioFrame } from '#features/continuity/audioFrame.ts';
import type { ManagedRecording } from '#features/continuity/managedRecording.ts';
import type { CapturePath } from '../audio/capturePath.ts';
import type { NativeAudioClock } from '../audio/nativeClock.ts';
import { pcmBytesForSeconds } from '#features/continuity/pcm.ts';
import { PcmFrameRingBuffer } from '../audio/ringBuffer.ts';
import { ContinuitySnapshotTracker } from './snapshotTracker.ts';

/** What the captured sound is timed by: the clock of the browser's audio, or of the device's own recorder. */
export type CaptureContext = AudioContext | NativeAudioClock;

/** Tries to bring live transcription back while a recording goes on without it. */
export interface SlowRecovery {
  /** Whether the recording that it belongs to still runs. */
  readonly isCurrent: IsCurrent;
  /** Called when capture has gone on to the live edge, or could not. */
  readonly onLiveEdge: (failure?: unknown) => void;
  timer?: ReturnType<typeof setTimeout>;
  /** From 0 to 2; what the attempt under way started from is kept, for when the network is to blame. */
  attempts: number;
  attemptsBeforeFlight: number;
  /** In milliseconds since the epoch. */
  dueAt: number;
  isOffline: boolean;
  isBusy: boolean;
  hasFailed: boolean;
  /** Where the audio stood at the live edge: the service must get further than that. */
  baseline?: { generation: bigint; segmentId: string; sequence: bigint; mediaEndMs: bigint };
}

/** The transcription session. Another one may take its place while the recording goes on. */
const newSession = () => ({
  id: '',
  traceId: '',
  /** Of the summary; empty until it is known. */
  runId: '',
  momentId: undefined as number | undefined,
  /** A session that knows what its moment is created from asks for a summary. */
  identity: undefined as RecordingIdentity | undefined,
  /** Who records, if somebody is signed in. */
  ownerId: undefined as number | undefined,
  /** Whose conference recording this is, if it is one. */
  conference: undefined as { ownerId: number; target: ConferenceRecordingTarget } | undefined,
  /** The last message of the service that was applied. */
  serverSequence: 0n,
  /** The last number that a frame, or the end, of this session took. */
  audioSequence: 0n,
});

/** What counts from the beginning of a session. */
const newCounters = () => ({
  /** START was sent once, or an earlier page has sent it: the next socket goes on with the session. */
  isEstablished: false,
  /** The audio after this frame is sent again on the next socket. */
  resendMarker: undefined as bigint | undefined,
  capturedAudioMs: 0,
  /** Where in the recording the session's first frame starts, once there is one. */
  audioOffsetMs: undefined as number | undefined,
  /** The last frame that the service has taken. */
  acknowledgedSequence: 0n,
  /** Where the line in progress ends in the session's audio; 0 without one. */
  partialEndMs: 0,
  /** The piece of audio that it was heard in. */
  partialAudioSegmentId: '',
  droppedFrames: 0,
  /** The transcript lacks some of the audio. */
  isAudioIncomplete: false,
  /** Since when the socket takes less than it is given. */
  backpressureSince: 0,
  liveEdgeRestartAt: 0,
  isRestartSuppressionReported: false,
  automaticRestarts: 0,
});

const newConnection = () => ({
  socket: undefined as WebSocket | undefined,
  /** A socket is being opened. */
  isConnecting: false,
  /** START was sent on this socket. */
  isStarted: false,
  /** What an open socket does with the first captured frame. */
  deferredOpen: undefined as (() => void) | undefined,
  handshakeTimer: undefined as ReturnType<typeof setTimeout> | undefined,
  reconnectTimer: undefined as ReturnType<typeof setTimeout> | undefined,
  /** Since the last progress. */
  reconnectAttempts: 0,
  /** The last socket never opened, though the service answers other calls. */
  isBlocked: false,
  isAttemptInFlight: false,
  /** Of a managed recording: the last frame sent on this socket, and the read of those that follow. */
  sentSequence: 0n,
  pageRead: undefined as object | undefined,
});

const newAudioPath = () => ({
  context: undefined as CaptureContext | undefined,
  source: undefined as MediaStreamAudioSourceNode | undefined,
  path: undefined as CapturePath | undefined,
  /** Frames are taken only while this is so. */
  isCapturing: false,
  finish: undefined as Promise<boolean> | undefined,
  healthMonitor: undefined as AbortController | undefined,
  /** Times since the epoch, 0 for never. */
  capturedAt: 0,
  enqueuedAt: 0,
  sentAt: 0,
  /** No sound has come in for a while, though the page ran. */
  isStalled: false,
  /** When the last frame was complete, on the clock of `performance.now()`. */
  heardUntil: 0,
  lastReport: '',
  capturedFrames: 0,
  /** Of these, how many were louder than silence. */
  audibleFrames: 0,
});

const newChannel = () => ({
  /** "closed": nothing more is captured or sent. "draining": what was captured is still sent. */
  capturePhase: 'closed' as 'capturing' | 'draining' | 'closed',
  /** Live transcription of this recording has ended, or was given up. */
  isTerminal: false,
  /** Of a recording that the service manages. */
  managed: undefined as ManagedRecording | undefined,
  snapshots: new ContinuitySnapshotTracker(),

  session: newSession(),
  counters: newCounters(),
  progress: new RealtimeAudioProgress(),

  /** Of the captured audio, in Hz. */
  sampleRate: 16_000,
  /** Frames that wait to be sent. */
  queue: [] as RealtimeAudioFrame[],
  /** The newest audio of a session that the service does not manage. */
  recentAudio: new PcmFrameRingBuffer(pcmBytesForSeconds(16_000)),

  connection: newConnection(),
  /** How often this device has stored captured audio. */
  persistedBatches: 0,
  audio: newAudioPath(),
  slowRecovery: undefined as SlowRecovery | undefined,
  /** The recording is being taken up again: nobody else may move it to the live edge. */
  isRecovering: false,
  isSkippingToLiveEdge: false,
  /** The recording has gone on without live sound: what is heard now stands too early until it is moved to the live edge. */
  isClockPending: false,
  /** Listens for the network and for the page becoming visible. */
  connectivity: undefined as AbortController | undefined,
});

/** What the live transcription of the running recording works with. There is one recording, and so one channel. */
export const channel = newChannel();

/**
 * The next recording gets everything new, but for what is given. Who still works for this one keeps what they hold, and
 * disturbs nobody. Whatever ends by itself must have been ended before: nobody can reach it any more.
 */
export function leaveChannel(kept: Partial<typeof channel> = {}): void {
  Object.assign(channel, newChannel(), kept);
}

/** Taken when a step begins: tells later whether the channel still serves the same recording. */
export function channelGuard(): IsCurrent {
  const isCurrent = recordingGuard();
  const { managed } = channel;
  return () => isCurrent() && channel.managed === managed;
}

/** Takes the next number for a frame, or for the end of the session. */
export function nextAudioSequence(): bigint {
  channel.session.audioSequence += 1n;
  return channel.session.audioSequence;
}

/** Forgets the audio path, and gives it to whoever takes it apart. */
export function takeAudioPath() {
  const { audio } = channel;
  channel.audio = newAudioPath();
  return audio;
}
