import type {
  LocalToolArguments,
  LocalToolName,
  LocalToolOutcome,
  LocalToolRequest,
} from './localTools.ts';
import type { SyncBridge } from './syncBridge.ts';

/** The folder on this computer that holds a project's files. */
export interface ProjectBinding {
  projectId: string;
  folderName: string;
  /** A number that is larger for a newer binding. */
  boundAt: number;
  /** Whether the project's scripts may run on this computer. */
  scriptsAllowed?: boolean;
}

/** A folder that the user has picked but that isn't bound to a project yet. */
export interface FolderSelection {
  selectionId: string;
  folderName: string;
}

/** Access to the project folders on this computer. Older shells lack the optional members. */
export interface ProjectsBridge {
  tools?: readonly LocalToolName[];
  device(): Promise<{ deviceId: string; deviceName: string }>;
  /** Returns undefined if the user cancels. */
  pickFolder?(): Promise<FolderSelection | undefined>;
  /** Releases a picked folder. Does nothing if the folder is already bound to a project. */
  releaseFolder?(selectionId: string): Promise<boolean>;
  /**
   * Binds the picked folder. Without a `selectionId`, the shell lets the user pick a folder. Returns undefined if no
   * folder was bound.
   */
  bindFolder(
    projectId: string,
    ignoreRules: readonly string[],
    selectionId?: string,
  ): Promise<ProjectBinding | undefined>;
  unbind(projectId: string): Promise<boolean>;
  bindings(): Promise<ProjectBinding[]>;
  setIgnoreRules(projectId: string, rules: readonly string[]): Promise<boolean>;
  listFiles(
    projectId: string,
    request: LocalToolArguments['list_files'],
  ): Promise<LocalToolOutcome<'list_files'>>;
  search(
    projectId: string,
    request: LocalToolArguments['search'],
  ): Promise<LocalToolOutcome<'search'>>;
  readFile(
    projectId: string,
    request: LocalToolArguments['read_file'],
  ): Promise<LocalToolOutcome<'read_file'>>;
  /** Returns the number and size of the files in the folder. */
  indexStats(projectId: string): Promise<{ fileCount: number; totalBytes: number } | undefined>;
  toolCall(request: LocalToolRequest): Promise<LocalToolOutcome>;
  cancelToolCall?(callId: string): Promise<boolean>;
  setScriptsAllowed?(projectId: string, allowed: boolean): Promise<boolean>;
  sync?: SyncBridge;
}
