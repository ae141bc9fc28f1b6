/*
 * Types for the plugins that the desktop shell offers, used when the client looks one up and calls
 * it. Nothing here runs, so an answer of another shape goes unnoticed until run time.
 * `DesktopPlugins` at the end ties the names to the interfaces, and `getDesktopPlugin` takes its
 * plugin and method names from there. A plugin that fires events extends `Emitter` with a map from
 * event name to detail, which gives listeners the type of their callback. Calls and events refer
 * to windows, recordings, uploads and folders by id.
 */
import type { Emitter } from '../listeners.ts';

export interface DesktopWindow {
  id: string;
  visible: boolean;
  bounds: { x: number; y: number; width: number; height: number };
}

/**
 * Each field may be left out, down to a single coordinate, so a caller can name just what it wants
 * to set.
 */
interface WindowSize {
  bounds?: Partial<DesktopWindow['bounds']>;
  minWidth?: number;
  minHeight?: number;
  resizable?: boolean;
}

/**
 * The texts travel with the call, so a change of language while the guard is on has to send the
 * guard again.
 */
interface QuitQuestion {
  detail: string;
  cancelLabel: string;
  confirmLabel: string;
}

interface SystemShell extends Emitter<{
  trayItem: { id: string };
  prepareQuit: unknown;
  mainWindowWillHide: unknown;
}> {
  /**
   * Tells the two forms apart by `visible`, so a hidden tray needs neither a tooltip nor items.
   */
  setTray(
    tray:
      | { visible: false }
      | {
          visible: true;
          tooltip: string;
          items: { role?: 'show' | 'separator' | 'quit'; id?: string; label?: string }[];
        },
  ): Promise<unknown>;
  setMenuLabels(menu: { labels: Record<string, string> }): Promise<unknown>;
  setHideBehavior(behavior: { intercept: boolean; action: 'minimize' | 'hide' }): Promise<unknown>;
  /** Makes the shell ask the user before it quits. If `reason` is null, the shell no longer asks. */
  preventQuit(
    guard:
      | { reason: null }
      | (QuitQuestion & {
          reason: string;
          waitMs: number;
          /**
           * A second question with a message of its own, beside the texts of the first one above.
           */
          timeout: QuitQuestion & { message: string };
        }),
  ): Promise<unknown>;
  mainWindow(order: { action: 'show' }): Promise<unknown>;
}

/**
 * The detail of a `message` has the type unknown, so a receiver has to check `from` and parse the
 * content before it uses it, as `receiveTranscriptFrames` does.
 */
interface Windows extends Emitter<{
  message: { from: string; message: unknown };
  closed: { id: string };
  visibility: { id: string; visible: boolean };
  appDeactivated: unknown;
}> {
  focus(window: { id: string }): Promise<unknown>;
  close(window: { id: string }): Promise<unknown>;
  list(): Promise<{ windows: DesktopWindow[] }>;
  setBounds(window: { id: string } & WindowSize): Promise<unknown>;
  open(window: {
    id: string;
    route: string;
    kind: 'floating';
    alwaysOnTop: boolean;
    bounds: { width: number; height: number; anchor: 'bottom-right' };
  }): Promise<unknown>;
  /**
   * `to` is the id of a window, such as "main" for the main window.
   */
  post(mail: { to: string; message: unknown }): Promise<unknown>;
}

/**
 * Names the permission in a query and also keys the answer. The answer is partial, so a name that
 * was asked for can still be absent.
 */
type Permission = 'microphone' | 'systemAudio';

/** A recording on the user's disk, with the metadata that the client stores beside it. */
export interface RecordingFile {
  id: string;
  filename: string;
  /**
   * May be empty. `toLocalRecording` then falls back to "audio/webm".
   */
  mimeType: string;
  size: number;
  createdAt: string;
  /** Set once the file is complete. */
  sha256?: string;
  /**
   * The values have no checked type. `toLocalRecording` tests each field that it reads and
   * replaces unusable ones with defaults.
   */
  metadata: Record<string, unknown>;
}

export interface RecordingDirectory {
  directory: string;
  defaultDirectory: string;
}

/**
 * A recording starts with `begin`, whose answer holds the id for `append`, and ends with
 * `finalizeRecording` or `discard`. A call can fail in two ways: the promise rejects, or it
 * resolves with `ok: false` or without a `recording`. Callers have to handle both.
 */
interface RecordingLocalFile {
  getSettings(): Promise<RecordingDirectory>;
  chooseDirectory(dialog: { title: string }): Promise<RecordingDirectory>;
  begin(file: {
    filename: string;
    mimeType: string;
    metadata: Record<string, unknown>;
  }): Promise<{ recording?: RecordingFile }>;
  append(part: { id: string; data: Uint8Array }): Promise<{ ok: boolean }>;
  finalizeRecording(file: {
    id: string;
    metadata: Record<string, unknown>;
  }): Promise<{ recording?: RecordingFile }>;
  discard(file: { id: string }): Promise<{ ok: boolean }>;
  list(): Promise<{ recordings: RecordingFile[] }>;
  get(file: { id: string }): Promise<{ recording?: RecordingFile }>;
  /**
   * The buffer type excludes shared memory, which a `Blob` doesn't accept as a part.
   */
  read(file: {
    id: string;
  }): Promise<{ recording?: RecordingFile; data?: Uint8Array<ArrayBuffer> }>;
  /** Merges the fields into the stored metadata. Null removes a field. */
  update(file: { id: string; metadata: Record<string, unknown> }): Promise<{ ok: boolean }>;
  remove(file: { id: string }): Promise<{ ok: boolean }>;
  playbackUrl(file: { id: string }): Promise<{ url?: string }>;
}

export type UploadSource = { recordingId: string } | { file: File } | { data: Uint8Array };

/** The states "succeeded", "failed" and "cancelled" are final. */
export interface UploadState {
  id: string;
  /**
   * A plain string, so a state that the client doesn't know is possible. `isFinal` treats each
   * value but the three final ones as still running.
   */
  state: string;
  status?: number;
  error?: string;
}

interface BackgroundUpload extends Emitter<{
  state: UploadState;
  progress: { id: string; sent: number; total: number };
}> {
  /**
   * The caller chooses the `id`, so it can be known to listeners before the first event arrives.
   */
  enqueue(upload: {
    id: string;
    url: string;
    method: 'POST';
    file: UploadSource;
    multipart: {
      fields: Record<string, string>;
      fileField: 'file';
      filename: string;
      contentType: string;
    };
    maxAttempts: number;
    label: string;
  }): Promise<unknown>;
  get(upload: { id: string }): Promise<{ upload?: UploadState }>;
  /**
   * The queue can hold uploads of others. The `label` given to `enqueue` is how `prepareQueue`
   * recognises its own before it removes finished ones.
   */
  list(): Promise<{ uploads: (UploadState & { label: string })[] }>;
  cancel(upload: { id: string }): Promise<unknown>;
  remove(upload: { id: string }): Promise<unknown>;
}

/** A folder on the user's disk that the client may read and write. */
export interface DesktopWorkspace {
  workspaceId: string;
  name: string;
  /** The id of the project that the folder belongs to. */
  tag?: string;
  createdAt: number;
  scriptsAllowed: boolean;
}

interface InWorkspace {
  workspaceId: string;
}

/**
 * Most calls name the folder by `workspaceId`. Files carry a `sha256`, which a caller can hand
 * back as `expectSha256` to say which content it believes is on the disk. It is optional for
 * `write` and `download`, but `remove` demands it.
 */
interface Workspace {
  identity(): Promise<{ deviceId: string; deviceName: string }>;
  /**
   * The answer may come without a workspace, which callers have to expect.
   */
  pick(choice: { tag?: string; ignore?: string[] }): Promise<{ workspace?: DesktopWorkspace }>;
  list(): Promise<{ workspaces: DesktopWorkspace[] }>;
  release(folder: InWorkspace): Promise<{ released: boolean }>;
  setIgnore(change: InWorkspace & { rules: string[] }): Promise<unknown>;
  setTag(change: InWorkspace & { tag: string }): Promise<{ workspace: DesktopWorkspace }>;
  setScriptsAllowed(
    change: InWorkspace & { allowed: boolean },
  ): Promise<{ workspace: DesktopWorkspace }>;
  /**
   * `limit` bounds one answer. If the answer has a `cursor`, it goes into the next query to
   * continue the listing.
   */
  files(
    query: InWorkspace & {
      dir: string;
      depth: number;
      limit: number;
      cursor?: string;
      timeoutMs: number;
    },
  ): Promise<{
    entries: { path: string; isDir: boolean; size: number; modifiedAt: number }[];
    cursor?: string;
  }>;
  search(
    query: InWorkspace & {
      query: string;
      regex: boolean;
      caseSensitive: boolean;
      glob?: string;
      limit: number;
      timeoutMs: number;
    },
  ): Promise<{
    hits: { path: string; line: number; text: string }[];
    scannedFiles: number;
    truncated: boolean;
  }>;
  read(
    file: InWorkspace & { path: string; encoding: 'utf8'; textOnly: true; maxBytes?: number },
  ): Promise<{ content: string; sha256: string; size: number; modifiedAt: number }>;
  write(
    file: InWorkspace & {
      path: string;
      content: string;
      encoding: 'utf8';
      expectSha256?: string;
      textOnly: true;
    },
  ): Promise<{ sha256: string; size: number; created: boolean }>;
  /**
   * The caller supplies `runId`, because the promise stays open until the script ends and `cancel`
   * needs a name for it before that. A timeout is reported in `timedOut`, beside whatever output
   * there is.
   */
  run(
    script: InWorkspace & {
      runId: string;
      interpreter: string;
      script: string;
      args: string[];
      timeoutMs: number;
    },
  ): Promise<{
    exitCode: number;
    stdout: string;
    stderr: string;
    truncated: boolean;
    timedOut: boolean;
    durationMs: number;
  }>;
  cancel(script: { runId: string }): Promise<{ cancelled: boolean }>;
  stats(folder: InWorkspace): Promise<{ fileCount: number; totalBytes: number }>;
  /**
   * If `truncated` is true, a path that is missing from `files` doesn't prove that the file is
   * gone. Paths in `tooLarge` come without a hash.
   */
  scan(folder: InWorkspace): Promise<{
    files: { path: string; sha256: string; size: number; modifiedAt: number }[];
    tooLarge: string[];
    truncated: boolean;
  }>;
  getState(folder: InWorkspace): Promise<{ state?: unknown }>;
  setState(folder: InWorkspace & { state: unknown }): Promise<unknown>;
  upload(
    file: InWorkspace & {
      path: string;
      sha256: string;
      url: string;
      method: 'POST';
      formFields: Record<string, string>;
      fileField: 'file';
    },
  ): Promise<{ ok: boolean; status: number }>;
  download(
    file: InWorkspace & { path: string; url: string; sha256: string; expectSha256?: string },
  ): Promise<unknown>;
  remove(file: InWorkspace & { path: string; expectSha256: string }): Promise<unknown>;
  stat(file: InWorkspace & { path: string }): Promise<{ exists: boolean }>;
}

/** The plugins of the desktop shell. Any of them may be missing. */
export interface DesktopPlugins {
  SystemShell: SystemShell;
  Windows: Windows;
  /**
   * The event is a signal without a typed detail. The URLs themselves come from `takeUrls`.
   */
  App: Emitter<{ url: unknown }> & { takeUrls(): Promise<{ urls: string[] }> };
  Permissions: {
    check(query: { names: Permission[] }): Promise<Partial<Record<Permission, string>>>;
    request(query: { names: Permission[] }): Promise<Partial<Record<Permission, string>>>;
    openSettings(page: { name: Permission }): Promise<unknown>;
  };
  /**
   * Events carry the `sessionId`, so a listener can ignore those of another capture. A refused
   * start may resolve with `started: false` instead of rejecting.
   */
  SystemAudio: Emitter<{
    data: { sessionId: string; pcm: unknown };
    error: { sessionId: string; reason?: string };
  }> & {
    capabilities(): Promise<unknown>;
    start(capture: { sessionId: string }): Promise<{ started: boolean; reason?: string }>;
    stop(capture: { sessionId: string }): Promise<unknown>;
    acknowledge(data: { sessionId: string; sequence: number }): Promise<unknown>;
  };
  RecordingLocalFile: RecordingLocalFile;
  BackgroundUpload: BackgroundUpload;
  Workspace: Workspace;
  TextExtract: {
    /**
     * Returns one window of a long text, and `nextOffset` is the `offset` for the next. Comparing
     * `sha256` between windows shows whether the file changed meanwhile.
     */
    fromWorkspace(
      window: InWorkspace & { path: string; offset: number; maxChars: number; timeoutMs: number },
    ): Promise<{
      text: string;
      totalChars: number;
      nextOffset: number;
      extracted: boolean;
      sha256: string;
      size: number;
      modifiedAt: number;
    }>;
  };
}
