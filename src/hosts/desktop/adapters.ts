// What the desktop shell does for the client. Older shells bring these adapters ready-made; for the others they are
// built over the shell's plugins.

import type { RecordingDirectory } from './contract.ts';
import type { LocalRecording, LocalRecordingInput, UploadCheckpoint } from './localRecording.ts';
import type { TranscriptWindowAction } from './transcriptActions.ts';
import type { TranscriptFrame } from './transcriptFrame.ts';
import type { FormUploadTicket } from './uploadTicket.ts';

type Unsubscribe = () => void;

export interface TrayAdapter {
  updateRecordingState(state: { active: boolean }): void;
  onStartRecording(callback: () => void): Unsubscribe;
  /** Older shells may have no such item. */
  onFinishRecording?(callback: () => void): Unsubscribe;
}

export interface LifecycleAdapter {
  /** Brings the main window to the front. */
  showWindow(): void;
  setAuthenticated(authenticated: boolean): void;
  /** The user quits while a recording is being saved: the shell waits for `recordingSafeToQuit`. */
  onPrepareQuit(callback: () => void): Unsubscribe;
  recordingSafeToQuit(): void;
}

export interface LocaleAdapter {
  setLanguage(language: string): void;
}

export interface DeepLinkAdapter {
  /** The links that came in since the last call. */
  takePending(): Promise<string[]>;
  onPending(callback: () => void): Unsubscribe;
}

export interface AssistantWindowAdapter {
  /** What the page passes when it opens the window. */
  features: string;
  control(action: 'show' | 'expand' | 'collapse' | 'close'): Promise<boolean>;
  onClosed(callback: () => void): Unsubscribe;
}

export interface TranscriptWindowAdapter {
  /** False when the user has closed the window during this recording and does not ask for it now. */
  open(frame: TranscriptFrame, options?: { userInitiated?: boolean }): Promise<boolean>;
  update(frame: TranscriptFrame): void;
  close(): void;
  getVisible(): Promise<boolean>;
  onVisibilityChange(callback: (visible: boolean) => void): Unsubscribe;
  onAction(callback: (action: TranscriptWindowAction) => void): Unsubscribe;
  /** The user has turned to another application. Older shells may not tell. */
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

/** One capture of the sound that the device plays: mono 16-bit samples at 16 kHz. A stopped one never starts again. */
export interface NativeSystemAudioSession {
  start(): Promise<{ started: boolean; reason?: string; captureReadyMs?: number }>;
  stop(): Promise<void>;
  onData(callback: (pcm: Uint8Array<ArrayBuffer>) => void): Unsubscribe;
  /** Hands over a sentence for the user. */
  onError(callback: (message: string) => void): Unsubscribe;
}

/** Recordings on the user's disk: written before they are uploaded, kept afterwards for playback. */
export interface LocalRecordingStore {
  getSettings(): Promise<RecordingDirectory>;
  chooseDirectory(): Promise<RecordingDirectory>;
  /** Writes a whole recording at once. */
  save(input: LocalRecordingInput & { bytes: Uint8Array }): Promise<LocalRecording>;
  beginActive(input: LocalRecordingInput): Promise<{ id: string } | undefined>;
  appendActive(id: string, bytes: Uint8Array): Promise<boolean>;
  finalizeActive(id: string, input: Partial<LocalRecordingInput>): Promise<LocalRecording | null>;
  discardActive(id: string): Promise<boolean>;
  /** What waits for its upload. Recordings without an owner become those of the given user. */
  listPending(userId?: string): Promise<LocalRecording[]>;
  read(id: string): Promise<(LocalRecording & { bytes: Uint8Array<ArrayBuffer> }) | null>;
  markRetryable(
    id: string,
    error?: string,
    options?: { manual?: boolean; permanent?: boolean },
  ): Promise<boolean>;
  setManagedMoment(id: string, momentId: number, realtimeFinalized?: boolean): Promise<boolean>;
  /** The moment is gone. From here on the recording belongs to the one that the key makes. Older hosts cannot note that. */
  leaveManagedMoment?(id: string, idempotencyKey: string): Promise<void>;
  setUploadCheckpoint(id: string, checkpoint: UploadCheckpoint): Promise<boolean>;
  markUploaded(id: string, momentId: number): Promise<boolean>;
  deletePending(id: string): Promise<boolean>;
  /** Also deletes what has been uploaded. Older hosts cannot. */
  deleteAllOf?(userId: string): Promise<void>;
  /** The moments whose recordings have been uploaded, and still lie here. Older hosts do not tell. */
  uploadedMoments?(userId: string): Promise<number[]>;
  /** Deletes what has been uploaded for a moment. Older hosts cannot. */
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
  /** The HTTP status, or null when there was no answer. */
  status: number | null;
  message?: string;
  aborted?: boolean;
}

interface FileDescription {
  filename?: string;
  mimeType?: string;
  durationSec?: number;
}

/** Uploads that the desktop shell carries on with when the page is gone. */
export interface BackgroundUpload {
  openRecording(localRecordingId: string): Promise<BackgroundUploadHandle | null>;
  openFile(file: File, description?: FileDescription): Promise<BackgroundUploadHandle>;
  openBytes(
    bytes: Uint8Array,
    description?: FileDescription,
  ): Promise<BackgroundUploadHandle | null>;
  /** Never fails: what goes wrong is told in the result. */
  send(handle: BackgroundUploadHandle, ticket: FormUploadTicket): Promise<BackgroundUploadResult>;
  cancel(handle: BackgroundUploadHandle): Promise<void>;
  close(handle: BackgroundUploadHandle): Promise<boolean>;
  onProgress(
    callback: (progress: { handle: string; sent: number; total: number }) => void,
  ): () => void;
}
