import { buildConfig } from '#base/buildConfig.ts';
import { isRecord } from '#base/isRecord.ts';
import { findPlugin } from './findPlugin.ts';
import type { Emitter } from './listeners.ts';

/** Texts of the mobile shell's own dialog, which appears before the system asks for a permission. */
export interface PermissionConfirmTexts {
  title: string;
  body: string;
  confirmText: string;
  cancelText: string;
}

/** "granted", "blocked" or "dismissed". After any other answer, the client checks the permission itself. */
export type PermissionAnswer = { outcome?: string } | undefined;

export interface MiniProgramCard {
  userName: string;
  path: string;
  version: string;
  webpageUrl: string;
  title: string;
  description: string;
}

interface NativeSignIn {
  isAvailable(): Promise<{ available: boolean }>;
  authorize(): Promise<{ cancelled?: boolean; code?: string }>;
}

interface FileExport {
  begin(file: { filename: string; size: number }): Promise<{ id: string }>;
  append(part: { id: string; data: string }): Promise<unknown>;
  save(file: { id: string }): Promise<unknown>;
  discard(file: { id: string }): Promise<unknown>;
}

export interface NativeRecorderChunk {
  sessionId?: string;
  /** Numbered from 1 without gaps within a session. */
  seq: number;
  /** Mono 16-bit little-endian samples in Base64. */
  data: string;
  level?: number;
  sampleRate?: number;
}

export interface NativeRecorderSession {
  sessionId: string;
  active: boolean;
  state: string;
  filePath?: string;
  durationMs: number;
  lastSeq: number;
}

/** The plugins of the mobile shell. Any plugin and any method may be missing. */
export interface MobilePlugins {
  WebBundleUpdater: {
    getInfo(): Promise<{ shellVersion?: string; apply?: string }>;
    install(bundle: { url: string; version: string; sha256: string }): Promise<{ path?: string }>;
    activate(bundle: { path: string; version: string }): Promise<unknown>;
    notifyReady(): Promise<unknown>;
  };
  AppControl: Emitter<{ appLinkPending: unknown }> & {
    /** Returns each waiting link only once. */
    takePendingLinks(): Promise<{ links?: unknown; paths?: unknown }>;
    saveImage(image: { data: string; filename: string }): Promise<unknown>;
    shareImage(image: { data: string; filename: string; title: string }): Promise<unknown>;
    shareText(message: { title: string; text: string }): Promise<{ cancelled?: boolean }>;
  };
  FileExport: FileExport;
  /** `FileExport`, as older shells name it. */
  FileDownloads: FileExport;
  RecordingKeepAlive: Emitter<{
    recordingLifecycle: {
      phase: 'background' | 'interrupted' | 'foreground' | 'resumable' | 'manual';
    };
  }> & {
    start(): Promise<unknown>;
    stop(): Promise<unknown>;
    requestMicrophone(texts: PermissionConfirmTexts): Promise<PermissionAnswer>;
    requestNotifications(texts: PermissionConfirmTexts): Promise<PermissionAnswer>;
    requestStorage?(texts: PermissionConfirmTexts): Promise<PermissionAnswer>;
    openSettings(): Promise<unknown>;
    getStatus(): Promise<{
      microphone?: string;
      notifications?: string;
      storage?: string;
      storageLocation?: string;
      backgroundCapture?: boolean;
      appActive?: boolean;
      canResumeRecording?: boolean;
    }>;
  };
  SystemAudio: Emitter<{
    data: { sessionId: string; pcm: unknown; sequence: unknown };
    error: { sessionId: string; reason?: string };
  }> & {
    start(capture: {
      sessionId: string;
    }): Promise<{ started: boolean; reason?: string; captureReadyMs?: number }>;
    stop(capture: { sessionId: string }): Promise<unknown>;
    acknowledge(data: { sessionId: string; sequence: number }): Promise<unknown>;
  };
  NativeRecorder: Emitter<{
    chunk: NativeRecorderChunk;
    state: { sessionId?: string; state: string; reason?: string };
  }> & {
    start(settings: {
      sampleRate: number;
      chunkMs: number;
      label: string;
    }): Promise<{ sessionId: string }>;
    pause(): Promise<unknown>;
    resume(): Promise<unknown>;
    stop(): Promise<{ filePath: string; durationMs: number; lastSeq: number }>;
    readChunks(range: {
      sessionId: string;
      afterSeq: number;
      limit: number;
    }): Promise<{ chunks: NativeRecorderChunk[]; hasMore: boolean }>;
    ack(delivered: { sessionId: string; uptoSeq: number }): Promise<unknown>;
    discard(session: { sessionId: string }): Promise<unknown>;
    listSessions(): Promise<{ sessions: NativeRecorderSession[] }>;
  };
  RecordingLocalFile: {
    begin(file: { filename: string; mimeType: string }): Promise<{ id: string }>;
    append(part: { id: string; data: string }): Promise<{ ok: boolean }>;
    finalizeRecording(file: { id: string }): Promise<{ path: string }>;
    discard(file: { id: string }): Promise<unknown>;
  };
  NativeHttp: {
    request(call: {
      url: string;
      method: string;
      headers: Record<string, string>;
      data?: unknown;
      /** Set if the data isn't JSON: "file" for a file in Base64, "form" for the parts of a form. */
      dataType?: 'file' | 'form';
      /** Set for a signed URL, which the shell must not change. */
      keepUrl?: boolean;
      responseType: 'arraybuffer' | 'text' | 'json';
      connectTimeout: number;
      readTimeout: number;
      disableRedirects: boolean;
    }): Promise<{ status: number; headers: Record<string, string>; data: unknown }>;
  };
  AppleSignIn: NativeSignIn;
  WechatAuth: NativeSignIn;
  WechatShare: {
    isAvailable(): Promise<{ available: boolean }>;
    shareMiniProgram(card: MiniProgramCard): Promise<{ cancelled?: boolean }>;
    openMiniProgram(card: MiniProgramCard): Promise<{ launched?: boolean }>;
  };
  PushNotifications: {
    /** Returns the phone's token for push notifications, if the user has allowed them. */
    getToken(): Promise<{ token?: string }>;
  };
  StatusBarTheme: {
    setTheme(theme: { color: string; darkIcons: boolean }): Promise<unknown>;
  };
}

/** The object that the mobile shell sets in the page before the client starts. */
export interface MobileShell {
  platform: 'android' | 'ios';
  plugins: Record<string, unknown>;
  /**
   * Returns the URL of a file on the phone. Missing in older shells, which serve these files under the page's own
   * origin.
   */
  fileAddress?(path: string): string;
}

export function getMobileShell(): MobileShell | undefined {
  if (buildConfig.target !== 'shell') return undefined;
  const shell = (globalThis as { appshell?: unknown }).appshell;
  if (!isRecord(shell) || (shell.platform !== 'android' && shell.platform !== 'ios'))
    return undefined;
  return shell as unknown as MobileShell;
}

export const getMobilePlatform = (): 'android' | 'ios' | undefined => getMobileShell()?.platform;

/**
 * Returns a plugin of the mobile shell if it has all listed methods. Call this for each use, because the plugins may
 * change.
 */
export const getMobilePlugin = <Name extends keyof MobilePlugins>(
  name: Name,
  methods: readonly (keyof MobilePlugins[Name])[],
): MobilePlugins[Name] | undefined => findPlugin(getMobileShell()?.plugins, name, methods);
