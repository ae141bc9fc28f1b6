/*
 * Runs file and script tools in a project folder through the shell's plugins, and answers with an
 * outcome object for success and failure alike. A request passes through one dispatcher, which
 * works out its time budget, refuses local paths and picks the tool. The tools check and limit
 * their arguments, call a plugin and rename its fields. Errors thrown by a plugin travel up to the
 * outermost function, which maps them. No state is kept between calls, so paging and change
 * detection rest on the tokens, offsets and hashes that the caller sends back.
 */
import { clamp } from '#base/clamp.ts';
import { randomUuid } from '#base/random.ts';
import type { DesktopPlugins } from '#hosts/desktop/contract.ts';
import { isLocalFile } from '#models/projects/projectPaths.ts';
import type {
  LocalToolArguments,
  LocalToolName,
  LocalToolOutcome,
  LocalToolRequest,
} from './localTools.ts';
import { localFailure, mapShellError } from './shellFailure.ts';
import { isSha256 } from './syncState.ts';
import { applyTextEdits } from './textEdits.ts';

/** A project's folder, and the shell's plugins that give access to its files. */
export interface LocalFolder {
  workspace: DesktopPlugins['Workspace'];
  /** Extracts the text of documents such as PDFs. Undefined if the shell can't do this. */
  extract?: DesktopPlugins['TextExtract'];
  workspaceId: string;
}

/** Runs a tool, for `timeoutMs` at most. */
type Tool<Name extends LocalToolName> = (
  folder: LocalFolder,
  args: LocalToolArguments[Name],
  timeoutMs: number,
) => Promise<LocalToolOutcome<Name>>;

export const localToolLimits = {
  listDefault: 200,
  listMax: 1000,
  depthMax: 8,
  searchDefault: 50,
  searchMax: 200,
  readMaxChars: 8000,
  writeMaxChars: 65_536,
  editFileMaxBytes: 5 * 1024 * 1024,
  editMaxCount: 50,
  ignoreRulesMax: 200,
  ignoreRuleMaxLength: 256,
  scriptDefaultTimeoutSec: 120,
  scriptMaxTimeoutSec: 600,
  defaultToolTimeoutMs: 60_000,
  maxToolTimeoutMs: 600_000,
} as const;

const limits = localToolLimits;
const invalid = (message: string) => localFailure('invalid_argument', message);
const asText = { encoding: 'utf8', textOnly: true } as const;

/** Returns the requested count, but not more than the limit. Without a valid count, returns the default. */
export const clampCount = (count: unknown, usual: number, most: number): number =>
  Number.isFinite(count) && (count as number) > 0
    ? Math.min(Math.floor(count as number), most)
    : usual;

/**
 * Trims spaces and trailing slashes, so " docs// " becomes "docs", and a missing path or "/"
 * becomes the empty string.
 */
const normalizeToolPath = (path = '') => path.trim().replace(/\/+$/, '');

/** Returns how long a tool may run: until its deadline, but not longer than the limit. */
export function toolBudgetMs(deadline = 0, now = Date.now()): number {
  // The deadline is a point in time in milliseconds, like `Date.now()`. One that is 2,500 ms ahead
  // gives 2,500, and without one the default of 60,000 applies. A deadline that has passed gives a
  // negative number, which the clamp below raises to 1.
  const remainingMs = Math.floor(
    (deadline > 0 ? deadline : now + limits.defaultToolTimeoutMs) - now,
  );
  return clamp(remainingMs, 1, limits.maxToolTimeoutMs);
}

const listFiles: Tool<'list_files'> = async ({ workspace, workspaceId }, args, timeoutMs) => {
  const { entries, cursor = '' } = await workspace.files({
    workspaceId,
    dir: normalizeToolPath(args.path),
    depth: clampCount(args.depth, 1, limits.depthMax),
    limit: clampCount(args.limit, limits.listDefault, limits.listMax),
    cursor: args.pageToken || undefined,
    timeoutMs,
  });
  // The token is empty if the plugin gave no cursor. Sent back as `pageToken`, an empty token
  // turns into undefined, so that call asks without a cursor.
  return {
    ok: true,
    tool: 'list_files',
    entries: entries.map(({ path, isDir, size, modifiedAt }) => ({
      path,
      isDir,
      sizeBytes: size,
      modifiedAt,
    })),
    nextPageToken: cursor,
  };
};

const search: Tool<'search'> = async ({ workspace, workspaceId }, args, timeoutMs) => {
  const { hits, scannedFiles, truncated } = await workspace.search({
    workspaceId,
    query: args.query,
    regex: args.regex === true,
    caseSensitive: args.caseSensitive === true,
    ...(args.glob?.trim() && { glob: args.glob }),
    limit: clampCount(args.maxResults, limits.searchDefault, limits.searchMax),
    timeoutMs,
  });
  // The plugin has applied the limit before this filter, so there may be fewer matches than the
  // limit even if `truncated` is set. `scannedFiles` and `truncated` still describe the unfiltered
  // search.
  const matches = hits.filter(({ path }) => !isLocalFile(path));
  return { ok: true, tool: 'search', matches, scannedFiles, truncated };
};

const readFile: Tool<'read_file'> = async (folder, args, timeoutMs) => {
  const { workspace, extract, workspaceId } = folder;
  // A missing, negative or invalid offset becomes 0. There is no upper bound, because an offset
  // past the end just gives empty content below.
  const offset = clampCount(args.offset, 0, Infinity);
  const maxChars = clampCount(args.maxChars, limits.readMaxChars, limits.readMaxChars);
  const path = normalizeToolPath(args.path);
  const result = { ok: true, tool: 'read_file', path, offset } as const;
  if (extract) {
    const { text, size, ...read } = await extract.fromWorkspace({
      workspaceId,
      path,
      offset,
      maxChars,
      timeoutMs,
    });
    // The extractor does its own paging. Its remaining fields are spread after `result`, so they
    // win where both have the same name.
    return { ...result, ...read, content: text, sizeBytes: size };
  }
  const { content, sha256, size, modifiedAt } = await workspace.read({
    workspaceId,
    path,
    ...asText,
  });
  // Splits by code point, so an emoji counts as one character and is never cut in half between two
  // pages. The byte order mark goes first, so that it doesn't shift the offsets.
  const characters = [...content.replace(/^\uFEFF/, '')];
  // In a text of 20,000 characters, offset 8,000 gives an end of 16,000, which is also the next
  // offset. The page after that would end at 24,000, so its next offset is -1.
  const end = offset + maxChars;
  return {
    ...result,
    content: characters.slice(offset, end).join(''),
    totalChars: characters.length,
    nextOffset: end < characters.length ? end : -1,
    extracted: false,
    sha256,
    sizeBytes: size,
    modifiedAt,
  };
};

const writeFile: Tool<'write_file'> = async ({ workspace, workspaceId }, args) => {
  const { content, expectedSha256 } = args;
  // The hash is optional here, unlike in `applyEdit`. An empty one counts as missing and is passed
  // on as undefined.
  if (expectedSha256 && !isSha256(expectedSha256)) return invalid('expected_sha256 不合法');
  if (typeof content !== 'string' || [...content].length > limits.writeMaxChars)
    return invalid(`内容超过 ${limits.writeMaxChars} 个字符`);
  const path = normalizeToolPath(args.path);
  const { sha256, size, created } = await workspace.write({
    workspaceId,
    path,
    content,
    expectSha256: expectedSha256 || undefined,
    ...asText,
  });
  return { ok: true, tool: 'write_file', path, sha256, sizeBytes: size, created };
};

const applyEdit: Tool<'apply_edit'> = async ({ workspace, workspaceId }, args) => {
  if (!isSha256(args.expectedSha256)) return invalid('expected_sha256 不合法');
  const edits = Array.isArray(args.edits) ? args.edits : [];
  if (edits.length === 0 || edits.length > limits.editMaxCount)
    return invalid(`替换须为 1 到 ${limits.editMaxCount} 处`);
  // An empty `oldText` is refused because it names no place in the file. An empty `newText` is
  // fine and removes the old text.
  if (edits.some(({ oldText, newText }) => !oldText || typeof newText !== 'string'))
    return invalid('替换参数不合法');

  const path = normalizeToolPath(args.path);
  const file = { workspaceId, path, ...asText };
  const { content, sha256: before } = await workspace.read({
    ...file,
    maxBytes: limits.editFileMaxBytes,
  });
  // The caller chose the edits for the content with this hash. On any other content they could hit
  // the wrong place, so stop before applying them.
  if (before !== args.expectedSha256) return localFailure('conflict', '文件在读取后已被修改');
  const edited = applyTextEdits(content, edits);
  if (!edited.ok) return edited;
  // Passes the hash of the content that was just edited, because the file may change again between
  // the read and this write.
  const { sha256, size } = await workspace.write({
    ...file,
    content: edited.text,
    expectSha256: before,
  });
  const { replacements } = edited;
  return { ok: true, tool: 'apply_edit', path, sha256, sizeBytes: size, replacements };
};

async function runScript(
  { workspace, workspaceId }: LocalFolder,
  { args, deadline, callId }: Extract<LocalToolRequest, { tool: 'run_script' }>,
): Promise<LocalToolOutcome<'run_script'>> {
  const { interpreter, scriptPath, timeoutSec = limits.scriptDefaultTimeoutSec } = args;
  const seconds = clamp(Math.floor(timeoutSec), 1, limits.scriptMaxTimeoutSec);
  // The earlier limit wins: a `timeoutSec` of 900 is cut to 600, and a deadline 45 seconds away
  // cuts that to 45,000 ms. Without a deadline, only the script's own timeout counts.
  const timeoutMs = Math.min(seconds * 1000, deadline ? deadline - Date.now() : Infinity);
  // A script is not started after its deadline, whereas `toolBudgetMs` still leaves the other
  // tools 1 ms.
  if (timeoutMs <= 0) return localFailure('timeout', '操作超时');
  const { exitCode, stdout, stderr, truncated, timedOut, durationMs } = await workspace.run({
    workspaceId,
    runId: callId ?? `run-${randomUuid()}`,
    interpreter,
    script: scriptPath,
    args: args.args,
    timeoutMs: Math.max(Math.floor(timeoutMs), 1),
  });
  const ending = { exitCode, stdout, stderr, truncated, timedOut, durationMs };
  // `ok` means only that the plugin call returned. A script that failed or timed out also ends
  // here, so callers must look at `exitCode` and `timedOut`.
  return { ok: true, tool: 'run_script', ...ending };
}

function run(folder: LocalFolder, request: LocalToolRequest): Promise<LocalToolOutcome> {
  const timeoutMs = toolBudgetMs(request.deadline);
  const { path = '' } = request.args as { path?: string };
  if (isLocalFile(path))
    return Promise.resolve(localFailure('permission_denied', '不能读写版本控制和系统的文件'));
  switch (request.tool) {
    case 'list_files':
      return listFiles(folder, request.args, timeoutMs);
    case 'search':
      return search(folder, request.args, timeoutMs);
    case 'read_file':
      return readFile(folder, request.args, timeoutMs);
    case 'write_file':
      return writeFile(folder, request.args, timeoutMs);
    case 'apply_edit':
      return applyEdit(folder, request.args, timeoutMs);
    case 'run_script':
      return runScript(folder, request);
    default:
      return Promise.resolve(localFailure('unsupported_tool', '本设备不支持该工具'));
  }
}

/** Runs a tool in a project's folder. Returns errors of the shell instead of throwing them. */
export async function runLocalTool(
  folder: LocalFolder,
  request: LocalToolRequest,
): Promise<LocalToolOutcome> {
  try {
    // The `await` is needed: without it, a rejected promise would leave this function before the
    // catch could map the error.
    return await run(folder, request);
  } catch (failure) {
    return mapShellError(failure);
  }
}
