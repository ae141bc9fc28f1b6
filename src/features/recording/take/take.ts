import { channel } from '#features/realtime/channel/channel.ts';
import type { ConferenceRecordingTarget } from '#records/conferences/target.ts';
import type { CaptureRecorder } from '#features/recorder/captureShapes.ts';
import { beginRecording, type IsCurrent } from '#features/recorder/current.ts';
import type { RecordingIdentity } from '#features/recorder/identity.ts';
import { endStart, running } from '#features/recorder/running.ts';
import type { RecordingSource } from '#features/recorder/state.ts';
import type { StartRequest } from '#features/recorder/steps.ts';
import { StartStages } from './startStages.ts';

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
  return { ...about, isCurrent: beginRecording(), controller, stages: new StartStages() };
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
