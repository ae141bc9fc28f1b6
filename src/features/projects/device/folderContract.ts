import type {
  LocalToolArguments,
  LocalToolName,
  LocalToolOutcome,
  LocalToolRequest,
} from './localTools.ts';
import type { SyncBridge } from './syncBridge.ts';

/** A folder on this computer that holds a project's files. */
export interface ProjectBinding {
  projectId: string;
  folderName: string;
  /** Larger for a newer binding. */
  boundAt: number;
  /** Scripts of the project may run on this computer. */
  scriptsAllowed?: boolean;
}

/** A folder that the user has picked, and that belongs to no project yet. */
export interface FolderSelection {
  selectionId: string;
  folderName: string;
}

/** The way to the project folders on this computer. Older shells lack the optional parts. */
export interface ProjectsBridge {
  tools?: readonly LocalToolName[];
  device(): Promise<{ deviceId: string; deviceName: string }>;
  /** Nothing when the user cancels. */
  pickFolder?(): Promise<FolderSelection | undefined>;
  /** Lets go of a picked folder; one that is bound stays. */
  releaseFolder?(selectionId: string): Promise<boolean>;
  /** Binds the picked folder, or one that the shell lets the user pick. Nothing when none was bound. */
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
  /** How much the folder holds. */
  indexStats(projectId: string): Promise<{ fileCount: number; totalBytes: number } | undefined>;
  toolCall(request: LocalToolRequest): Promise<LocalToolOutcome>;
  cancelToolCall?(callId: string): Promise<boolean>;
  setScriptsAllowed?(projectId: string, allowed: boolean): Promise<boolean>;
  sync?: SyncBridge;
}
