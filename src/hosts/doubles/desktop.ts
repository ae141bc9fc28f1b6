import { hashBlobSha256 } from '#base/hashBlob.ts';
import { fromBase64, toBase64 } from '../base64.ts';
import type {
  DesktopPlugins,
  DesktopWindow,
  RecordingFile,
  UploadSource,
  UploadState,
} from '../desktop/contract.ts';
import type { DesktopHost } from '../desktop/host.ts';
import { createHostDouble, type HostDouble } from './plugins.ts';
import { type LeftFolder, type ProjectFolders, projectFolders } from './projectFolders.ts';

interface DesktopSettings {
  os?: DesktopHost['os'];
  windowId?: string;
  arch?: string;
  appVersion?: string;
  microphone?: 'granted' | 'prompt' | 'denied' | 'unsupported';
  /** Recordings that an earlier run of the application has left on the disk. */
  left?: LeftFile[];
  /** Project folders on the disk. */
  folders?: LeftFolder[];
  /** The key in local storage under which the project folders survive a reload. */
  disk?: string;
}

interface LeftFile {
  recording: RecordingFile;
  /** The contents as Base64 texts. */
  parts: string[];
}

export interface DesktopDouble extends HostDouble {
  /** Returns the files on the disk, to pass them as `left` to the next shell. */
  leave(): LeftFile[];
  folders: ProjectFolders;
}

type Input<
  Plugin extends keyof DesktopPlugins,
  Method extends keyof DesktopPlugins[Plugin],
> = DesktopPlugins[Plugin][Method] extends (input: infer Passed) => unknown ? Passed : never;

/** A plugin that keeps recording files in memory. */
function recordingFiles(storedFiles: LeftFile[] = []) {
  const files = new Map<string, { recording: RecordingFile; parts: Uint8Array<ArrayBuffer>[] }>(
    storedFiles.map(({ recording, parts }) => [
      recording.id,
      { recording, parts: parts.map(fromBase64) },
    ]),
  );
  const directory = { directory: '/recordings', defaultDirectory: '/recordings' };
  let count = files.size;
  const merge = (id: string, metadata: Record<string, unknown>) => {
    const file = files.get(id);
    if (file) Object.assign(file.recording.metadata, structuredClone(metadata));
    return file;
  };
  return {
    contentOf: (id: string) => new Blob(files.get(id)?.parts),
    leave: (): LeftFile[] =>
      [...files.values()].map(({ recording, parts }) => ({
        recording,
        parts: parts.map(toBase64),
      })),
    behaviour: {
      getSettings: () => directory,
      chooseDirectory: () => directory,
      begin({ filename, mimeType, metadata }: Input<'RecordingLocalFile', 'begin'>) {
        const id = `file-${(count += 1)}`;
        const recording = { id, filename, mimeType, size: 0, createdAt: '2026-03-05T09:00:00Z' };
        files.set(id, { recording: { ...recording, metadata }, parts: [] });
        return { recording: { ...recording, metadata } };
      },
      append({ id, data }: Input<'RecordingLocalFile', 'append'>) {
        files.get(id)?.parts.push(Uint8Array.from(data));
        return { ok: files.has(id) };
      },
      async finalizeRecording({ id, metadata }: Input<'RecordingLocalFile', 'finalizeRecording'>) {
        const file = merge(id, metadata);
        if (!file) return {};
        const content = new Blob(file.parts);
        file.recording.size = content.size;
        file.recording.sha256 = await hashBlobSha256(content);
        return { recording: content.size > 0 ? file.recording : undefined };
      },
      discard: ({ id }: Input<'RecordingLocalFile', 'discard'>) => ({ ok: files.delete(id) }),
      list: () => ({ recordings: [...files.values()].map(({ recording }) => recording) }),
      get: ({ id }: Input<'RecordingLocalFile', 'get'>) => files.get(id) ?? {},
      async read({ id }: Input<'RecordingLocalFile', 'read'>) {
        const file = files.get(id);
        if (!file) return {};
        const data = new Uint8Array(await new Blob(file.parts).arrayBuffer());
        return { recording: file.recording, data };
      },
      update: ({ id, metadata }: Input<'RecordingLocalFile', 'update'>) => ({
        ok: merge(id, metadata) !== undefined,
      }),
      remove: ({ id }: Input<'RecordingLocalFile', 'remove'>) => ({ ok: files.delete(id) }),
      playbackUrl: ({ id }: Input<'RecordingLocalFile', 'playbackUrl'>) => ({
        url: files.has(id) ? URL.createObjectURL(new Blob(files.get(id)!.parts)) : undefined,
      }),
    },
  };
}

/** An upload queue that really sends requests. */
function uploadQueue(contentOf: (recordingId: string) => Blob, emit: HostDouble['emit']) {
  const uploads = new Map<string, UploadState & { label: string }>();
  const sending = new Map<string, AbortController>();
  const contentFrom = (source: UploadSource) => {
    if ('recordingId' in source) return contentOf(source.recordingId);
    return 'file' in source ? source.file : new Blob([Uint8Array.from(source.data)]);
  };
  const end = (id: string, state: string, details: Partial<UploadState> = {}) => {
    const upload = uploads.get(id);
    if (!upload) return;
    Object.assign(upload, { state, ...details });
    emit('BackgroundUpload', 'state', { ...upload });
  };
  async function send({ id, url, file, multipart }: Input<'BackgroundUpload', 'enqueue'>) {
    const form = new FormData();
    for (const [name, value] of Object.entries(multipart.fields)) form.append(name, value);
    const content = contentFrom(file);
    form.append(
      multipart.fileField,
      new File([content], multipart.filename, { type: multipart.contentType }),
    );
    const abort = new AbortController();
    sending.set(id, abort);
    try {
      const { ok, status } = await fetch(url, { method: 'POST', body: form, signal: abort.signal });
      const total = content.size;
      emit('BackgroundUpload', 'progress', { id, sent: total, total });
      end(id, ok ? 'succeeded' : 'failed', { status, error: ok ? undefined : `HTTP ${status}` });
    } catch (failure) {
      if (!abort.signal.aborted) end(id, 'failed', { error: String(failure) });
    }
  }
  return {
    enqueue(upload: Input<'BackgroundUpload', 'enqueue'>) {
      uploads.set(upload.id, { id: upload.id, state: 'running', label: upload.label });
      void send(upload);
    },
    get: ({ id }: Input<'BackgroundUpload', 'get'>) => ({ upload: uploads.get(id) }),
    list: () => ({ uploads: [...uploads.values()] }),
    cancel({ id }: Input<'BackgroundUpload', 'cancel'>) {
      sending.get(id)?.abort();
      end(id, 'cancelled');
    },
    remove: ({ id }: Input<'BackgroundUpload', 'remove'>) => void uploads.delete(id),
  };
}

/** Windows that have a position and a size, but show nothing. */
function shellWindows(emit: HostDouble['emit']) {
  const windows = new Map<string, DesktopWindow>();
  const find = (id: string) => {
    const window = windows.get(id);
    if (!window) throw new Error(`There is no window ${id}`);
    return window;
  };
  return {
    focus: ({ id }: Input<'Windows', 'focus'>) => void find(id),
    close({ id }: Input<'Windows', 'close'>) {
      windows.delete(id);
      emit('Windows', 'closed', { id });
    },
    list: () => ({ windows: [...windows.values()] }),
    setBounds({ id, bounds }: Input<'Windows', 'setBounds'>) {
      Object.assign(find(id).bounds, bounds);
    },
    open({ id, bounds: { width, height } }: Input<'Windows', 'open'>) {
      windows.set(id, { id, visible: true, bounds: { x: 0, y: 0, width, height } });
    },
    post: () => undefined,
  };
}

/** Returns project folders that survive a reload. `disk` is also the id of the simulated computer. */
function lastingFolders(disk: string) {
  const { behaviour, folders } = projectFolders(
    JSON.parse(localStorage.getItem(disk) ?? '[]') as LeftFolder[],
    disk,
  );
  addEventListener('pagehide', () => localStorage.setItem(disk, JSON.stringify(folders.leave())));
  return { behaviour, folders };
}

/** Installs a simulated desktop shell in this page. The client then behaves as in the given window. */
export function installDesktopShell({
  os = 'darwin',
  windowId = 'main',
  arch = 'arm64',
  appVersion = '2.4.0',
  microphone = 'granted',
  left,
  folders: leftFolders,
  disk,
}: DesktopSettings = {}): DesktopDouble {
  const files = recordingFiles(left);
  const { behaviour, folders } = disk ? lastingFolders(disk) : projectFolders(leftFolders);
  const emit: HostDouble['emit'] = (...event) => host.emit(...event);
  const done = () => undefined;
  const host = createHostDouble({
    SystemShell: {
      setTray: done,
      setMenuLabels: done,
      setHideBehavior: done,
      preventQuit: done,
      mainWindow: done,
    },
    Windows: shellWindows(emit),
    App: { takeUrls: () => ({ urls: [] }) },
    Permissions: {
      check: () => ({ microphone, systemAudio: 'prompt' }),
      request: () => ({ microphone: microphone === 'prompt' ? 'granted' : microphone }),
      openSettings: done,
    },
    SystemAudio: {
      capabilities: done,
      start: () => ({ started: true }),
      stop: done,
      acknowledge: done,
    },
    RecordingLocalFile: files.behaviour,
    BackgroundUpload: uploadQueue(files.contentOf, emit),
    Workspace: behaviour,
  });
  const info = { osVersion: '15.1', arch, appVersion, publicOrigin: location.origin };
  const appshell = { platform: 'desktop', windowId, os, info, plugins: host.plugins };
  Object.assign(window, { appshell });
  return { ...host, leave: files.leave, folders };
}
