import { channel } from '#features/realtime/channel/channel.ts';
import type { ConferenceRecordingTarget } from '#records/conferences/target.ts';
import type { CaptureRecorder } from '#features/microphone/captureShapes.ts';
import { type IsCurrent, leaveFormerRecording } from '#features/recorder/current.ts';
import type { RecordingIdentity } from '#records/moments/recordingIdentity.ts';
import { endStart, running } from '#features/recorder/running.ts';
import type { RecordingSource } from '#features/microphone/captureShapes.ts';
import type { StartRequest } from '#features/recorder/steps.ts';
import { visibilityDiagnostics } from '#transport/telemetry/visibilityDiagnostics.ts';
import { reportClientErrorThrottled } from '#transport/telemetry/errorReports.ts';

/** In the first two the user has to answer, which may take any time. */
const ofUser = new Set(['permissions', 'capture']);
const slowMs = 3000;

/** How long each stage of a start took, and whether it failed. */
class StartStages {
  /** What the recorder shows of it is gone as soon as the user has been told. */
  hasFailed = false;
  readonly #timings: Record<string, number> = {};
  #stage = 'permissions';
  #since = performance.now();

  enter = (stage: string): void => {
    const now = performance.now();
    this.#timings[this.#stage] = (this.#timings[this.#stage] ?? 0) + Math.round(now - this.#since);
    this.#stage = stage;
    this.#since = now;
  };

  report(source: RecordingSource): void {
    const stage = this.#stage;
    this.enter(stage);
    const details = { source, stage, timings_ms: this.#timings, ...visibilityDiagnostics() };
    console.info('[recording-start]', details);
    const isSlow = Object.entries(this.#timings).some(
      ([name, spent]) => !ofUser.has(name) && spent >= slowMs,
    );
    if (this.hasFailed) reportClientErrorThrottled('recording-start', 'failed', details);
    else if (isSlow) reportClientErrorThrottled('recording-start', 'slow', details);
  }
}

/** One recording, as its own steps know it from the click until it is saved. */
export interface Take extends StartRequest {
  readonly isCurrent: IsCurrent;
  /** Ends whatever the recording waits for. */
  readonly controller: AbortController;
  readonly source: RecordingSource;
  readonly mimeType: string;
  /** Whose recording it is, whoever is signed in when it ends. Absent for a guest. */
  readonly ownerId?: number;
  readonly conferenceTarget?: ConferenceRecordingTarget;
  readonly stages: StartStages;
}

/** A recording for which there is something to record. */
export interface PreparedTake extends Take {
  readonly startedAt: Date;
  readonly recorder: CaptureRecorder;
  readonly identity: RecordingIdentity;
}

export function beginTake(about: Omit<Take, 'isCurrent' | 'controller' | 'stages'>): Take {
  const controller = new AbortController();
  running.start = { aborted: false, controller };
  return { ...about, isCurrent: leaveFormerRecording(), controller, stages: new StartStages() };
}

const superseded = () => new DOMException('Recording preparation superseded', 'AbortError');

/** Asked after everything that a start has waited for. */
export function assertGoesOn({ isCurrent, controller }: Take): void {
  controller.signal.throwIfAborted();
  if (running.start.aborted || !isCurrent()) throw superseded();
}

/** Ends a start from outside, with what the user is told about it. */
export function abortStart(message: string): void {
  const reason = new Error(message);
  endStart(reason);
  channel.continuity?.dispose(reason);
}
