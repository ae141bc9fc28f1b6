import type { BuildConfig } from '#base/buildConfig.ts';
import { fromBase64 } from '../base64.ts';
import type { MobilePlugins } from '../mobile.ts';
import {
  nativeRecorder,
  type PhoneFiles,
  type PhoneSession,
  recordingFiles,
} from './phoneRecordings.ts';
import { phoneSound } from './phoneSound.ts';
import { createHostDouble, type HostDouble } from './plugins.ts';

interface MobileSettings {
  platform?: 'android' | 'ios';
  microphone?: 'granted' | 'prompt' | 'denied';
  /** The user's answer when the shell asks for a permission. */
  decision?: 'granted' | 'blocked' | 'dismissed';
  /** Build settings that replace the shell's defaults. */
  build?: Partial<BuildConfig>;
  /**
   * Whether the phone records and plays the sound of the browser's microphone. Otherwise, the test provides the sound.
   */
  hasMicrophone?: boolean;
  /** Sessions that the phone's recorder still has after the application was killed. */
  left?: PhoneSession[];
}

type Input<
  Plugin extends keyof MobilePlugins,
  Method extends keyof MobilePlugins[Plugin],
> = MobilePlugins[Plugin][Method] extends (input: infer Passed) => unknown ? Passed : never;

export interface MobileDouble extends HostDouble {
  /** Files that the client has saved for the user, by name. */
  savedFiles: Map<string, Blob>;
  /** Files that the client stores on the phone, by path. */
  phoneFiles: PhoneFiles;
  recorder: Pick<ReturnType<typeof nativeRecorder>, 'capture' | 'kill'>;
}

/** A plugin that joins the parts of an exported file. */
function fileExport(savedFiles: Map<string, Blob>) {
  let filename = '';
  let parts: BlobPart[] = [];
  return {
    begin(file: Input<'FileExport', 'begin'>) {
      filename = file.filename;
      parts = [];
      return { id: 'export' };
    },
    append: ({ data }: Input<'FileExport', 'append'>) => void parts.push(fromBase64(data)),
    save: () => void savedFiles.set(filename, new Blob(parts)),
    discard: () => undefined,
  };
}

/** Installs a simulated mobile shell in this page. Call this before any module reads the build settings. */
export function installMobileShell({
  platform = 'android',
  microphone = 'prompt',
  decision = 'granted',
  build,
  hasMicrophone,
  left,
}: MobileSettings = {}): MobileDouble {
  const savedFiles = new Map<string, Blob>();
  const phoneFiles: PhoneFiles = new Map();
  const emit: HostDouble['emit'] = (...event) => host.emit(...event);
  const recorder = nativeRecorder(phoneFiles, emit, { left, hasMicrophone });
  const done = () => undefined;
  let state: string = microphone;
  const decide = () => {
    if (decision !== 'dismissed') state = decision === 'granted' ? 'granted' : 'denied';
    return { outcome: decision };
  };
  const host = createHostDouble({
    AppControl: {
      takePendingLinks: () => ({ links: [] }),
      saveImage: ({ filename, data }: Input<'AppControl', 'saveImage'>) =>
        void savedFiles.set(filename, new Blob([fromBase64(data)])),
      shareImage: done,
      shareText: () => ({ cancelled: false }),
    },
    FileExport: fileExport(savedFiles),
    RecordingKeepAlive: {
      start: done,
      stop: done,
      requestMicrophone: decide,
      requestNotifications: () => ({ outcome: decision }),
      requestStorage: () => ({ outcome: decision }),
      openSettings: done,
      getStatus: () => ({
        microphone: state,
        notifications: 'prompt',
        storage: 'granted',
        backgroundCapture: platform === 'ios' || undefined,
      }),
    },
    NativeRecorder: recorder.behaviour,
    RecordingLocalFile: recordingFiles(phoneFiles),
    SystemAudio: phoneSound(emit, hasMicrophone),
    PushNotifications: { getToken: () => ({ token: `${platform}-phone` }) },
    StatusBarTheme: { setTheme: done },
    WebBundleUpdater: {
      getInfo: () => ({ shellVersion: '2.4.0', apply: 'now' }),
      install: ({ version }: Input<'WebBundleUpdater', 'install'>) => ({
        path: `/bundles/${version}`,
      }),
      activate: done,
      notifyReady: done,
    },
    AppleSignIn: {
      isAvailable: () => ({ available: platform === 'ios' }),
      authorize: () => ({ code: 'apple-code' }),
    },
    WechatAuth: {
      isAvailable: () => ({ available: true }),
      authorize: () => ({ code: 'wechat-code' }),
    },
    WechatShare: {
      isAvailable: () => ({ available: true }),
      shareMiniProgram: () => ({ cancelled: false }),
      openMiniProgram: () => ({ launched: true }),
    },
  });
  const { vorlaneBuild } = window as { vorlaneBuild?: Partial<BuildConfig> };
  const ownOrigin = { apiOrigin: location.origin, siteOrigin: location.origin };
  Object.assign(window, {
    vorlaneBuild: { ...vorlaneBuild, target: 'shell', ...ownOrigin, ...build },
    appshell: {
      platform,
      plugins: host.plugins,
      fileAddress: (path: string) => URL.createObjectURL(phoneFiles.get(path) ?? new Blob()),
    },
  });
  return { ...host, savedFiles, phoneFiles, recorder };
}
