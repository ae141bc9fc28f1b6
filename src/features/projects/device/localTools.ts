/** A file or folder of a project on this computer. */
export interface LocalFileEntry {
  /** Below the project's folder, with "/" between its parts. */
  path: string;
  isDir: boolean;
  sizeBytes: number;
  /** In milliseconds since the epoch, 0 when nobody knows. */
  modifiedAt: number;
}

/** One text in place of another. */
export interface LocalTextEdit {
  oldText: string;
  newText: string;
  /** Wherever the old text stands; else it must stand there once. */
  replaceAll: boolean;
}

export type ScriptInterpreterName = 'python' | 'node' | 'shell';

/** What each tool is asked. A number that is absent or 0 leaves the amount to the tool. */
export interface LocalToolArguments {
  list_files: { path: string; depth: number; limit: number; pageToken?: string };
  search: {
    query: string;
    regex?: boolean;
    caseSensitive?: boolean;
    /** A pattern for the names of files. */
    glob?: string;
    maxResults?: number;
  };
  read_file: { path: string; offset?: number; maxChars?: number };
  /** With a hash, the file must still have it. */
  write_file: { path: string; content: string; expectedSha256?: string };
  apply_edit: { path: string; expectedSha256: string; edits: LocalTextEdit[] };
  run_script: {
    interpreter: ScriptInterpreterName;
    scriptPath: string;
    args: string[];
    timeoutSec?: number;
  };
}

/** What each tool answers. Characters are counted as code points. */
interface LocalToolResults {
  /** The token is empty at the end of the list. */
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
    /** -1 when the text ends here. */
    nextOffset: number;
    /** The text was taken out of a document, such as a PDF. */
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

/** A piece of work in the project's folder on this computer. */
export type LocalToolRequest = {
  [Name in LocalToolName]: {
    projectId: string;
    tool: Name;
    args: LocalToolArguments[Name];
    /** In milliseconds since the epoch, on this computer's clock. */
    deadline?: number;
    /** Lets a script that runs be cancelled. */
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

/** What comes of a tool. Its failures are answers, too. */
export type LocalToolOutcome<Name extends LocalToolName = LocalToolName> =
  | LocalToolSuccess<Name>
  | LocalFailure;
