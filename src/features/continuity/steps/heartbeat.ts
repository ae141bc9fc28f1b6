import type { MessageInitShape } from '@bufbuild/protobuf';
import { singleFlight } from '#base/singleFlight.ts';
import type { HeartbeatRealtimeRecordingRequestSchema } from '#schema/vorlane/recording/v1/service_pb.ts';
import { managedRecordingApi } from '../api.ts';

type Presence = MessageInitShape<typeof HeartbeatRealtimeRecordingRequestSchema> & {
  generation: bigint;
};

const beatMs = 10_000;

/** Regularly reports to the service that this device still has the recording open. */
export class Heartbeat {
  #timer?: ReturnType<typeof setInterval>;
  #generation = 0n;
  #sequence = 0n;

  constructor(
    /** Returns the report, or undefined if there is nothing to report. */
    private readonly presence: () => Presence | undefined,
    private readonly signal: AbortSignal,
  ) {
    signal.addEventListener('abort', () => this.stop());
  }

  start(): void {
    if (this.#timer) return;
    this.#timer = setInterval(() => void this.beat(), beatMs);
    void this.beat();
  }

  stop(): void {
    clearInterval(this.#timer);
    this.#timer = undefined;
  }

  readonly beat = singleFlight(async (): Promise<void> => {
    const presence = this.presence();
    if (!presence || this.signal.aborted) return;
    if (presence.generation !== this.#generation) this.#sequence = 0n;
    this.#generation = presence.generation;
    this.#sequence += 1n;
    try {
      const beat = { ...presence, sequence: this.#sequence, deviceLabel: 'Web' };
      await managedRecordingApi.heartbeatRealtimeRecording(beat, this.signal);
    } catch {
      // The next heartbeat reports the same.
    }
  });
}
