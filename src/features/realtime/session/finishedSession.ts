import type { ManagedRecording } from '#features/continuity/managedRecording.ts';
import { receiveSnapshot } from '#features/continuity/snapshots.ts';
import type { LiveContent } from '#models/live/liveContent.ts';
import { rememberMomentRequestTrace } from '#models/moments/requestTraces.ts';
import { type Run, RealtimeFinalizationState } from '#schema/agent/summary/v1/run_pb.ts';
import { RunStatus } from '#schema/agent/summary/v1/run_progress_pb.ts';
import type { RealtimeTranscribeServerMessage } from '#schema/vorlane/recording/v1/socket_pb.ts';
import type { RealtimeRecordingSnapshot } from '#schema/vorlane/recording/v1/state_pb.ts';
import type { TranscribeEvent } from '#schema/vorlane/recording/v1/transcribe_pb.ts';
import { momentIdFromProto } from '../events/momentCreated.ts';
import { runFailureMessage } from '../events/summaryRun.ts';
import { withTranscribed } from '../events/transcriptLine.ts';

export interface FinishOptions {
  /** Undefined if nobody was signed in. */
  ownerId?: number;
  isOfConference: boolean;
  sessionId: string;
  /** Where the session began in the recording. */
  audioOffsetMs: number;
  traceId: string;
  /** Whether START was sent on the socket. */
  isStarted: boolean;
  stopSequence: bigint;
  /** The number of the last message from the service that was applied. */
  afterSequence: bigint;
  /** Whether live transcription had ended before the recording. */
  isTerminal: boolean;
  runId: string;
  isAudioIncomplete: boolean;
  managed?: ManagedRecording;
  momentId?: number;
  /** The transcript and summary at the time of the stop. */
  content: LiveContent;
}

export interface FinishCallbacks {
  onMomentCreated(momentId: number): void;
  /** Called with the message that the user will see. */
  onRunFailed(message: string): void;
  /** Called when the service has ended a managed recording, and this device has deleted its data. */
  onEnded(): void;
}

const { ACCEPTED, GENERATING, FINISHED } = RealtimeFinalizationState;

/** Whether the service has accepted the live results of a run as final. */
export function realtimeSummaryRunAccepted(
  status: RunStatus,
  state?: RealtimeFinalizationState,
): boolean {
  if (status === RunStatus.COMPLETED) return state === FINISHED;
  const isUnderWay = status === RunStatus.QUEUED || status === RunStatus.RUNNING;
  return isUnderWay && (state === ACCEPTED || state === GENERATING);
}

/** The results of a transcription session whose recording has stopped. */
export class FinishedSession {
  momentId?: number;
  runId: string;
  content: LiveContent;
  /**
   * Whether the service has accepted the live transcript as the final one. This is impossible if audio is missing or
   * live transcription has failed.
   */
  finalization: 'possible' | 'accepted' | 'impossible';
  #serverSequence: bigint;

  constructor(
    readonly options: FinishOptions,
    readonly callbacks: FinishCallbacks,
  ) {
    const { momentId, runId, content, traceId } = options;
    this.momentId = momentId;
    this.runId = runId;
    this.content = content;
    this.finalization = options.isAudioIncomplete || options.isTerminal ? 'impossible' : 'possible';
    this.#serverSequence = options.afterSequence;
    if (momentId) rememberMomentRequestTrace(momentId, traceId);
  }

  setMoment(momentId: number): void {
    if (this.momentId) return;
    this.momentId = momentId;
    rememberMomentRequestTrace(momentId, this.options.traceId);
    this.callbacks.onMomentCreated(momentId);
  }

  acceptTranscript(): void {
    if (this.finalization === 'possible') this.finalization = 'accepted';
  }

  refuseTranscript(): void {
    this.finalization = 'impossible';
  }

  /** Handles a message from the service. Returns whether the session may have ended with it. */
  handleMessage({ sequence, event }: RealtimeTranscribeServerMessage): boolean {
    if (sequence <= this.#serverSequence) return false;
    this.#serverSequence = sequence;
    switch (event.case) {
      case 'recordingState':
        return this.#applyState(event.value);
      case 'summaryRun':
        return this.#applyRun(event.value);
      case 'momentCreated':
        this.setMoment(momentIdFromProto(event.value.momentId));
        return this.finalization !== 'possible';
      case 'transcribe':
        return this.#applyTranscript(event.value);
      case 'error':
        this.refuseTranscript();
        return true;
      default:
        return false;
    }
  }

  #applyState(state: RealtimeRecordingSnapshot): boolean {
    const { managed } = this.options;
    return managed !== undefined && receiveSnapshot(managed, state);
  }

  #applyRun(run: Run): boolean {
    if (!run.runId || (this.runId && run.runId !== this.runId)) return false;
    this.runId = run.runId;
    if (run.status === RunStatus.FAILED || run.status === RunStatus.CANCELLED) {
      this.refuseTranscript();
      const message = runFailureMessage(run);
      if (message) this.callbacks.onRunFailed(message);
    } else if (realtimeSummaryRunAccepted(run.status, run.realtimeFinalization?.state))
      this.acceptTranscript();
    return true;
  }

  #applyTranscript(event: TranscribeEvent): boolean {
    const { options, runId } = this;
    const { payload } = event;
    const sessionId = event.sessionId || options.sessionId;
    this.content = withTranscribed(this.content, event, { ...options, sessionId, runId });
    if (payload.case === 'error') this.refuseTranscript();
    return payload.case === 'completed' || payload.case === 'error';
  }
}
