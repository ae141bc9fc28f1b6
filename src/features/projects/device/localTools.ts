/** A file or folder within a project's folder on this computer. */
export interface LocalFileEntry {
  /** The path within the project's folder, with "/" as separator. */
  path: string;
  isDir: boolean;
  sizeBytes: number;
  /** Time in milliseconds since the epoch, or 0 if unknown. */
  modifiedAt: number;
}

/** An edit that replaces one text with another. */
export interface LocalTextEdit {
  oldText: string;
  newText: string;
  /** Whether to replace all occurrences. Otherwise the old text must occur exactly once. */
  replaceAll: boolean;
}

export type ScriptInterpreterName = 'python' | 'node' | 'shell';

/** The arguments of each tool. If a number is undefined or 0, the tool uses its default. */
export interface LocalToolArguments {
  list_files: { path: string; depth: number; limit: number; pageToken?: string };
  search: {
    query: string;
    regex?: boolean;
    caseSensitive?: boolean;
    /** A pattern for file names. */
    glob?: string;
    maxResults?: number;
  };
  read_file: { path: string; offset?: number; maxChars?: number };
  /** If `expectedSha256` is set, the tool writes only if the current file has this hash. */
  write_file: { path: string; content: string; expectedSha256?: string };
  apply_edit: { path: string; expectedSha256: string; edits: LocalTextEdit[] };
  run_script: {
    interpreter: ScriptInterpreterName;
    scriptPath: string;
    args: string[];
    timeoutSec?: number;
  };
}

/** The results of each tool. Characters are counted as code points. */
interface LocalToolResults {
  /** `nextPageToken` is empty on the last page. */
  list_files: { entries: LocalFileEntry[]; nextPageToken: string };
  search: {
    matches: { path: string; line: number; text: string }[];
    scannedFiles: number;
    truncated: boolean;
  };
  read_file: {
    path: string;
    content: string;
    offset: number;
    totalChars: number;
    /** -1 at the end of the text. */
    nextOffset: number;
    /** Whether the text was extracted from a document, such as a PDF. */
    extracted: boolean;
    sha256: string;
    sizeBytes: number;
    modifiedAt: number;
  };
  write_file: { path: string; sha256: string; sizeBytes: number; created: boolean };
  apply_edit: { path: string; sha256: string; sizeBytes: number; replacements: number };
  run_script: {
    exitCode: number;
    stdout: string;
    stderr: string;
    truncated: boolean;
    timedOut: boolean;
    durationMs: number;
  };
}

export type LocalToolName = keyof LocalToolArguments;

/** A request to run a tool in a project's folder on this computer. */
export type LocalToolRequest = {
  [Name in LocalToolName]: {
    projectId: string;
    tool: Name;
    args: LocalToolArguments[Name];
    /** Time in milliseconds since the epoch, on this computer's clock. */
    deadline?: number;
    /** The id with which a running script can be cancelled. */
    callId?: string;
  };
}[LocalToolName];

export type LocalFailureName =
  | 'invalid_argument'
  | 'path_outside'
  | 'not_found'
  | 'project_not_bound'
  | 'too_large'
  | 'unsupported_format'
  | 'conflict'
  | 'permission_denied'
  | 'exec_disabled'
  | 'timeout'
  | 'cancelled'
  | 'unsupported_tool'
  | 'internal';

export interface LocalFailure {
  ok: false;
  failure: LocalFailureName;
  message: string;
}

export type LocalToolSuccess<Name extends LocalToolName = LocalToolName> = {
  [Tool in Name]: { ok: true; tool: Tool } & LocalToolResults[Tool];
}[Name];

/** The result of a tool. A failed tool returns its failure instead of throwing an error. */
export type LocalToolOutcome<Name extends LocalToolName = LocalToolName> =
  | LocalToolSuccess<Name>
  | LocalFailure;
