import { isRecord } from '#base/isRecord.ts';
import { findPlugin } from '../findPlugin.ts';
import type {
  AssistantWindowAdapter,
  BackgroundUpload,
  DeepLinkAdapter,
  LifecycleAdapter,
  LocaleAdapter,
  LocalRecordingStore,
  NativeSystemAudioSession,
  RecordingPermissionsAdapter,
  TranscriptWindowAdapter,
  TrayAdapter,
} from './adapters.ts';
import type { DesktopPlugins } from './contract.ts';

/** The global object that the desktop shell sets in each of its windows before the client starts. */
export interface DesktopHost {
  platform: 'desktop';
  /** "main" for the main window, "transcript" for the floating transcript. */
  windowId: string;
  os: 'darwin' | 'win32' | 'linux';
  info?: { osVersion: string; arch: string; appVersion: string; publicOrigin: string };
  plugins?: Record<string, unknown>;
}

export interface DesktopHostInfo {
  /** The operating system: "darwin", "win32" or "linux". */
  platform: string;
  osVersion: string;
  architecture: string;
  appVersion: string;
  publicSiteOrigin: string;
}

/** The global object of older desktop shells, which provide complete adapters. */
export interface OlderDesktopHost extends DesktopHostInfo {
  desktopRuntime?: boolean;
  recordingStorage?: LocalRecordingStore;
  momentUpload?: BackgroundUpload;
  tray?: TrayAdapter;
  lifecycle?: LifecycleAdapter;
  locale?: LocaleAdapter;
  deepLink?: DeepLinkAdapter;
  assistantWindow?: Omit<AssistantWindowAdapter, 'features'>;
  transcriptWindow?: TranscriptWindowAdapter;
  recordingPermissions?: RecordingPermissionsAdapter;
  systemAudio?: NativeSystemAudioSession;
  /** The bridge to project folders. `features/projects` knows its type. */
  projects?: unknown;
}

const globals = globalThis as { appshell?: unknown; vorlaneDesktop?: unknown };

export function getDesktopHost(): DesktopHost | undefined {
  const shell = globals.appshell;
  return isRecord(shell) && shell.platform === 'desktop'
    ? (shell as unknown as DesktopHost)
    : undefined;
}

export function getOlderDesktopHost(): OlderDesktopHost | undefined {
  const host = globals.vorlaneDesktop;
  return isRecord(host) ? (host as unknown as OlderDesktopHost) : undefined;
}

/** Returns a plugin of the desktop shell if it has all listed methods. */
export const getDesktopPlugin = <Name extends keyof DesktopPlugins>(
  name: Name,
  methods: readonly (keyof DesktopPlugins[Name])[],
): DesktopPlugins[Name] | undefined => findPlugin(getDesktopHost()?.plugins, name, methods);
