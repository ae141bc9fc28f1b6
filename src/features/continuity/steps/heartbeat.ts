/*
 * Tells the service at intervals that a live-only recording is still open here, and whether it is
 * paused. The timer only triggers beats; each beat reads the recording's current fields and
 * decides whether to send. Snapshots start and stop the timer, while a confirmed connection adds a
 * beat between ticks.
 */
import { singleFlight } from '#base/singleFlight.ts';
import {
  type RealtimeRecordingSnapshot,
  RecordingCaptureState,
  RecordingState,
} from '#schema/vorlane/recording/v1/state_pb.ts';
import { managedRecordingApi } from '../api.ts';
import { hasEnded } from '../lostRecording.ts';

const beatMs = 10_000;

const isPaused = (snapshot?: RealtimeRecordingSnapshot): boolean =>
  snapshot?.state === RecordingState.PAUSED || snapshot?.state === RecordingState.PAUSING;

/** The recording that this device has open. */
interface OpenRecording {
  readonly id: string;
  readonly kept: { token: string };
  readonly generation: bigint;
  readonly snapshot?: RealtimeRecordingSnapshot;
  readonly liveOnly: boolean;
  readonly transportReady: boolean;
  readonly signal: AbortSignal;
}

/** Regularly reports to the service that this device still has the recording open. */
export class Heartbeat {
  #timer?: ReturnType<typeof setInterval>;
  #generation = 0n;
  #sequence = 0n;

  constructor(private readonly recording: OpenRecording) {
    recording.signal.addEventListener('abort', () => this.stop());
  }

  start(): void {
    // Snapshots call this repeatedly. A second timer would overwrite the first, which stop() could
    // then no longer clear.
    if (this.#timer) return;
    this.#timer = setInterval(() => void this.beat(), beatMs);
    void this.beat();
  }

  stop(): void {
    clearInterval(this.#timer);
    // Otherwise start() would take the cleared timer for a running one and do nothing.
    this.#timer = undefined;
  }

  readonly beat = singleFlight(async (): Promise<void> => {
    const { id, kept, generation, liveOnly, transportReady, snapshot, signal } = this.recording;
    // A skipped beat uses up no number, and the timer keeps running for later ones.
    if (signal.aborted || !liveOnly || !transportReady || hasEnded(snapshot)) return;
    // Numbers restart with each generation: after 1, 2, 3 in generation 4, generation 5 begins
    // with 1.
    if (generation !== this.#generation) this.#sequence = 0n;
    this.#generation = generation;
    this.#sequence += 1n;
    const beat = {
      recording: { recordingId: id },
      generation,
      captureToken: kept.token,
      sequence: this.#sequence,
      deviceLabel: 'Web',
      state: isPaused(snapshot) ? RecordingCaptureState.PAUSED : RecordingCaptureState.CAPTURING,
    };
    try {
      await managedRecordingApi.heartbeatRealtimeRecording(beat, signal);
    } catch {
      // The next heartbeat reports the same.
    }
  });
}
