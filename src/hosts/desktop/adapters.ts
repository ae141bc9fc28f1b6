// The interfaces through which the client uses the desktop shell. For newer shells, this folder builds them from the
// shell's plugins.

import type { RecordingDirectory } from './contract.ts';
import type { LocalRecording, LocalRecordingInput, UploadCheckpoint } from './localRecording.ts';
import type { TranscriptWindowAction } from './transcriptActions.ts';
import type { TranscriptFrame } from './transcriptFrame.ts';
import type { FormUploadTicket } from './uploadTicket.ts';

type Unsubscribe = () => void;

export interface TrayAdapter {
  updateRecordingState(state: { active: boolean }): void;
  onStartRecording(callback: () => void): Unsubscribe;
  /** Missing in some older shells. */
  onFinishRecording?(callback: () => void): Unsubscribe;
}

export interface LifecycleAdapter {
  /** Brings the main window to the front. */
  showWindow(): void;
  setAuthenticated(authenticated: boolean): void;
  /** Called when the user quits while a recording is being saved. The shell waits for `recordingSafeToQuit`. */
  onPrepareQuit(callback: () => void): Unsubscribe;
  recordingSafeToQuit(): void;
}

export interface LocaleAdapter {
  setLanguage(language: string): void;
}

export interface DeepLinkAdapter {
  /** Returns the links that have arrived since the last call. */
  takePending(): Promise<string[]>;
  onPending(callback: () => void): Unsubscribe;
}

export interface AssistantWindowAdapter {
  /** The `features` argument with which the page calls `window.open`. */
  features: string;
  control(action: 'show' | 'expand' | 'collapse' | 'close'): Promise<boolean>;
  onClosed(callback: () => void): Unsubscribe;
}

export interface TranscriptWindowAdapter {
  /**
   * Resolves with false if the user has closed the window during this recording. With `userInitiated`, the window opens
   * again.
   */
  open(frame: TranscriptFrame, options?: { userInitiated?: boolean }): Promise<boolean>;
  update(frame: TranscriptFrame): void;
  close(): void;
  getVisible(): Promise<boolean>;
  onVisibilityChange(callback: (visible: boolean) => void): Unsubscribe;
  onAction(callback: (action: TranscriptWindowAction) => void): Unsubscribe;
  /** Called when the user switches to another application. Missing in older shells. */
  onAppDeactivated?(callback: () => void): Unsubscribe;
}

export type DesktopPermissionState =
  | 'granted'
  | 'not-determined'
  | 'denied'
  | 'restricted'
  | 'unknown';

export interface RecordingPermissionsAdapter {
  get(): Promise<{
    microphone: DesktopPermissionState;
    systemAudio: 'unsupported' | 'denied' | 'unknown';
    systemAudioSupported: boolean;
  }>;
  requestMicrophone(): Promise<boolean>;
  openSettings(kind: 'microphone' | 'system-audio'): Promise<boolean>;
}

/**
 * One capture of the sound that the device plays, as 16-bit mono samples at 16 kHz. A stopped capture can't be started
 * again.
 */
export interface NativeSystemAudioSession {
  start(): Promise<{ started: boolean; reason?: string; captureReadyMs?: number }>;
  stop(): Promise<void>;
  onData(callback: (pcm: Uint8Array<ArrayBuffer>) => void): Unsubscribe;
  /** Calls back with a message that can be shown to the user. */
  onError(callback: (message: string) => void): Unsubscribe;
}

/**
 * Recordings in files on the user's disk. They are written during the recording, then uploaded, and kept for playback.
 */
export interface LocalRecordingStore {
  getSettings(): Promise<RecordingDirectory>;
  chooseDirectory(): Promise<RecordingDirectory>;
  /** Writes a complete recording. */
  save(input: LocalRecordingInput & { bytes: Uint8Array }): Promise<LocalRecording>;
  beginActive(input: LocalRecordingInput): Promise<{ id: string } | undefined>;
  appendActive(id: string, bytes: Uint8Array): Promise<boolean>;
  finalizeActive(id: string, input: Partial<LocalRecordingInput>): Promise<LocalRecording | null>;
  discardActive(id: string): Promise<boolean>;
  /** Returns the recordings that haven't been uploaded. Recordings without an owner are assigned to the given user. */
  listPending(userId?: string): Promise<LocalRecording[]>;
  read(id: string): Promise<(LocalRecording & { bytes: Uint8Array<ArrayBuffer> }) | null>;
  /** Stores that an upload has failed. With `manual`, the failure doesn't count as an automatic attempt. */
  markRetryable(
    id: string,
    error?: string,
    options?: { manual?: boolean; permanent?: boolean },
  ): Promise<boolean>;
  setManagedMoment(id: string, momentId: number, realtimeFinalized?: boolean): Promise<boolean>;
  /** Detaches a recording from its deleted moment, so that the upload creates a new moment. Missing in older shells. */
  leaveManagedMoment?(id: string, idempotencyKey: string): Promise<void>;
  setUploadCheckpoint(id: string, checkpoint: UploadCheckpoint): Promise<boolean>;
  markUploaded(id: string, momentId: number): Promise<boolean>;
  deletePending(id: string): Promise<boolean>;
  /** Deletes all recordings of a user, including uploaded ones. Missing in older shells. */
  deleteAllOf?(userId: string): Promise<void>;
  /** Deletes the uploaded recordings of a moment. Missing in older shells. */
  deleteUploaded?(momentId: number): Promise<void>;
  playbackForMoment(
    momentId: number,
  ): Promise<{ url: string; filename: string; durationSec?: number } | null>;
}

export interface BackgroundUploadHandle {
  handle: string;
  filename: string;
  mimeType: string;
  size: number;
  sha256: string;
  durationSec?: number;
}

export interface BackgroundUploadResult {
  ok: boolean;
  /** The HTTP status, or null if there was no response. */
  status: number | null;
  message?: string;
  aborted?: boolean;
}

interface FileDescription {
  filename?: string;
  mimeType?: string;
  durationSec?: number;
}

/** Uploads that the desktop shell continues after the page is closed. */
export interface BackgroundUpload {
  openRecording(localRecordingId: string): Promise<BackgroundUploadHandle | null>;
  openFile(file: File, description?: FileDescription): Promise<BackgroundUploadHandle>;
  openBytes(
    bytes: Uint8Array,
    description?: FileDescription,
  ): Promise<BackgroundUploadHandle | null>;
  /** Never rejects: errors are part of the result. */
  send(handle: BackgroundUploadHandle, ticket: FormUploadTicket): Promise<BackgroundUploadResult>;
  cancel(handle: BackgroundUploadHandle): Promise<void>;
  close(handle: BackgroundUploadHandle): Promise<boolean>;
  onProgress(
    callback: (progress: { handle: string; sent: number; total: number }) => void,
  ): () => void;
}
