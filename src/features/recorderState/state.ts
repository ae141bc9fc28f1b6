import type { LiveSummaryModel } from '#models/liveSummary/model.ts';
import type { SpeakerMap } from '#models/speakers/map/speakerMap.ts';
import type { LiveTranscriptSegment } from '#models/transcripts/liveTranscriptSegment.ts';
import type { SummaryExecutionMode } from '#models/summary/summaryExecutionMode.ts';
import type { SummaryDetailLevel } from '#models/summary/detailLevel.ts';
import type { ConferenceRecordingTarget } from '#models/conferences/target.ts';
import type { RecordingSource } from '#features/microphone/captureShapes.ts';
import type { RecorderPauseReason } from './pauseReasons.ts';
import type { MicrophoneDevice } from '#features/microphone/devices/devices.ts';

/** How far the recording of this page has come. Once it is "idle", its sound may still be on its way to its moment. */
export type Phase = 'idle' | 'starting' | 'recording' | 'paused' | 'stopping';

/** How far one recording has come. While it is "saving", the next one may begin. */
export type TakePhase = Exclude<Phase, 'idle'> | 'saving' | 'ended';

/** Speakers told apart, or many languages in one conversation. */
export type TranscriptionModeChoice = 'diarized' | 'multilingual';

/** "degraded": the recording goes on, but its live transcription was given up. */
export type TranscribeStatus = 'idle' | 'connecting' | 'live' | 'reconnecting' | 'degraded';

/**
 * Another device sends in place of this one, or has done so and sends no more; its user no longer organizes the session; or
 * somebody has ended the broadcast.
 */
export type ConferenceLoss = 'takenOver' | 'offAir' | 'shutOut' | 'ended';

/** What the audience of a session finds by now: colleagues may rename it, or take it back. */
export interface SessionPage {
  title: string;
  isPublic: boolean;
}

/** The recording on this device, as everybody may see it. What is not known is absent. */
export interface RecorderState {
  phase: Phase;
  /** What a start waits for that must agree with the service first. */
  resumeStage?: 'preparing' | 'attaching' | 'pausing' | 'sealing' | 'resuming';
  /** None for a pause by the user. */
  pauseReason?: RecorderPauseReason;
  /** A pause or its end is being agreed with the service. */
  pausing: boolean;
  resuming: boolean;
  saving: boolean;
  finishStage?: 'assembling' | 'finalizing' | 'uploading';
  /** From 0 to 1. */
  finishProgress?: number;
  /** Some of what was recorded is not safe on this device yet. */
  localCommitPending: boolean;
  /** Set when the service itself has ended the recording. */
  authoritativeStopRequestId?: string;
  /** 1 while the service manages the recording, else 0. */
  recordingProtocolVersion: 0 | 1;

  microphone?: MicrophoneDevice;
  /** Somebody has muted it outside this page, and the recording holds silence. */
  isMuted: boolean;
  /** Its user has turned it off on this page. What happens outside doesn't turn it on again. */
  isMicrophoneOff: boolean;
  /** In whole seconds, without the pauses. */
  elapsed: number;
  /** The last forty, from 0 to 1. */
  waveformLevels: number[];
  /** The browser has stopped the sound, and nothing is recorded until somebody uses the page. */
  standsStill: boolean;
  /** Present once system audio was lost during the recording: asks for it again. */
  restoreSystemAudio?: () => Promise<void>;
  /** What the user reads of that, also after the recording. */
  systemAudioLoss?: string;

  /** What the user reads of the current failure, and of one while saving. */
  error?: string;
  /** The same of live words and their summary: the sound is recorded all the same. */
  liveError?: string;
  finishError?: string;
  /** The permission that stopped the last start. */
  permissionIssue?: 'microphone' | 'system-audio';

  transcribeStatus: TranscribeStatus;
  transcribeReconnecting: boolean;
  transcribeAudioDropped: boolean;
  /** The service hears some seconds later what is said, as this device or its network is busy. */
  transcribeBehind: boolean;
  segments: LiveTranscriptSegment[];
  /** The line that is being recognised. */
  partialSegment?: LiveTranscriptSegment;
  /** What the live transcript is shown in; empty for the language that is spoken. */
  transcriptLanguage: string;
  liveSummary: LiveSummaryModel;
  /** Who the speakers of the transcript are. */
  speakerMap?: SpeakerMap;
  /** What its moment is made with: the same on every page that goes on with the recording. */
  recordingKey?: string;
  /** The moment and the summary run of the running recording, once the service has made them. */
  activeMomentId?: number;
  activeSummaryRunId?: string;
  lastSavedMomentId?: number;
  /** The `recordingKey` of the one that it holds: another may have begun meanwhile. */
  savedRecordingKey?: string;
  /** Where the sound of the last recording is by now. */
  lastSound?: { momentId: number } | 'waits here';
  /** Of a recording that was cut short here: nobody records it now, though the service may still say so. */
  interruptedMomentId?: number;
  /** The id of the interrupted recording whose question (continue or finish?) the user has closed. */
  dismissedId?: string;

  conferenceTarget?: ConferenceRecordingTarget;
  conferenceAttachStatus: 'idle' | 'attaching' | 'attached' | 'failed';
  conferenceAttachError?: string;
  /** Why its audience no longer follows the running recording, which goes on. */
  conferenceLoss?: ConferenceLoss;
  /** Of the session that is recorded, once it was looked at. */
  sessionPage?: SessionPage;

  /** Of the next recording. */
  source: RecordingSource;
  transcriptionMode: TranscriptionModeChoice;
  transcriptOutputLanguages: string[];
  summaryDetailLevel: SummaryDetailLevel;
  summaryExecutionMode: SummaryExecutionMode;

  /** On a phone, the user left the live view for another page. */
  minimized: boolean;
}
