import type { RecordingSource } from '#features/microphone/captureShapes.ts';
import type { MicrophoneDevice } from '#features/microphone/devices/devices.ts';
import type { ConferenceRecordingTarget } from '#models/conferences/target.ts';
import type { LiveSummaryModel } from '#models/liveSummary/model.ts';
import type { SpeakerMap } from '#models/speakers/map/speakerMap.ts';
import type { SummaryDetailLevel } from '#models/summary/detailLevel.ts';
import type { SummaryExecutionMode } from '#models/summary/summaryExecutionMode.ts';
import type { LiveTranscriptSegment } from '#models/transcripts/liveTranscriptSegment.ts';
import type { RecorderPauseReason } from './pauseReasons.ts';

/** The phase of the current recording. While it is "idle", the sound of the last recording may still be uploading. */
export type Phase = 'idle' | 'starting' | 'recording' | 'paused' | 'stopping';

/** The phase of one take. While a take is "saving", the next one may begin. */
export type TakePhase = Exclude<Phase, 'idle'> | 'saving' | 'ended';

/** How live speech is transcribed: with separate speakers, or with many languages in one conversation. */
export type TranscriptionModeChoice = 'diarized' | 'multilingual';

/** "degraded": the recording continues, but without live transcription. */
export type TranscribeStatus = 'idle' | 'connecting' | 'live' | 'reconnecting' | 'degraded';

/** The state of the recording on this device, which every page can read. Unknown values are undefined. */
export interface RecorderState {
  phase: Phase;
  /** The step of a start that is waiting for the service. */
  resumeStage?: 'preparing' | 'attaching' | 'pausing' | 'sealing' | 'resuming';
  /** Undefined if the user has paused the recording. */
  pauseReason?: RecorderPauseReason;
  /**
   * Set while a pause waits for the service's confirmation. `resuming` is set from the press on "Continue" until sound
   * is recorded again.
   */
  pausing: boolean;
  resuming: boolean;
  saving: boolean;
  finishStage?: 'assembling' | 'finalizing' | 'uploading';
  /** How much of the sound has been uploaded, from 0 to 1. */
  finishProgress?: number;
  /** Set while some of the recorded sound is not stored safely on this device. */
  localCommitPending: boolean;
  /** Set if the service itself has ended the recording. */
  authoritativeStopRequestId?: string;
  /** 1 if the service manages the recording, otherwise 0. */
  recordingProtocolVersion: 0 | 1;

  microphone?: MicrophoneDevice;
  /** Set while the microphone is muted outside this page. Then the recording holds silence. */
  isMuted: boolean;
  /**
   * Set while the user has turned the microphone off on this page. An unmute outside the page doesn't turn it on again.
   */
  isMicrophoneOff: boolean;
  /** The recorded time in whole seconds, without the pauses. */
  elapsed: number;
  /** The last forty levels of the sound, from 0 to 1. */
  waveformLevels: number[];
  /** Set while the browser delivers no sound. The recording continues after the user has clicked on the page. */
  isSoundSuspended: boolean;
  /** Captures the system audio again. Set if it was lost during the recording. */
  restoreSystemAudio?: () => Promise<void>;
  /** The message about lost system audio. It stays after the end of the recording. */
  systemAudioLoss?: string;

  /** The message about the current failure. */
  error?: string;
  /** The message about a failure of live transcription. The sound is recorded nevertheless. */
  liveError?: string;
  finishError?: string;
  /** The missing permission that prevented the last start. */
  permissionIssue?: 'microphone' | 'system-audio';

  transcribeStatus: TranscribeStatus;
  transcribeReconnecting: boolean;
  transcribeAudioDropped: boolean;
  segments: LiveTranscriptSegment[];
  /** The last line, which is still being recognised and may change. */
  partialSegment?: LiveTranscriptSegment;
  /** The language in which the live transcript is shown. Empty for the language that is spoken. */
  transcriptLanguage: string;
  liveSummary: LiveSummaryModel;
  /** The speakers of the live transcript. */
  speakerMap?: SpeakerMap;
  /**
   * The idempotency key with which the moment of the recording is created. Every page that continues the recording uses
   * the same key.
   */
  recordingKey?: string;
  /** The moment and the summary run of the current recording. Undefined until the service has created them. */
  activeMomentId?: number;
  activeSummaryRunId?: string;
  lastSavedMomentId?: number;
  /** The `recordingKey` of the recording in `lastSavedMomentId`. Another recording may have begun since. */
  savedRecordingKey?: string;
  /** Where the sound of the last recording is: in its moment, or still on this device. */
  lastSound?: { momentId: number } | 'waits here';
  /**
   * The moment of a recording that was interrupted on this device. The service may still list this recording as
   * running.
   */
  interruptedMomentId?: number;
  /**
   * The id of the interrupted recording for which the user has closed the dialog that offers to continue or finish it.
   */
  dismissedId?: string;

  conferenceTarget?: ConferenceRecordingTarget;
  conferenceAttachStatus: 'idle' | 'attaching' | 'attached' | 'failed';
  conferenceAttachError?: string;

  /** The source of the next recording. The four settings below also apply to the next one. */
  source: RecordingSource;
  transcriptionMode: TranscriptionModeChoice;
  transcriptOutputLanguages: string[];
  summaryDetailLevel: SummaryDetailLevel;
  summaryExecutionMode: SummaryExecutionMode;

  /** Set if the user of a phone has left the live view for another page. */
  minimized: boolean;
}
