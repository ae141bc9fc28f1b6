/*
 * Keeps a set of folders in memory and returns two ways to reach them. The client's methods in
 * `behaviour` find a folder by its workspace ID, and the controls for tests find it by name, so a
 * change made through one shows up in the other. A pick turns the current choice into a folder,
 * whose ID the later calls need. Contents are hashed when they become a file, and calls that pass
 * an expected hash are refused if the file no longer has it. The text from `leave` can be passed
 * to a later `projectFolders` call, which then starts with the same folders.
 */
import { sha256 } from '@noble/hashes/sha2.js';
import { bytesToHex } from '@noble/hashes/utils.js';
import { fromBase64, toBase64 } from '../base64.ts';
import type { DesktopPlugins, DesktopWorkspace } from '../desktop/contract.ts';
import { DiskFiles, type DiskKind } from './diskFiles.ts';

type Workspace = DesktopPlugins['Workspace'];
type Input<Method extends keyof Workspace> = Parameters<Workspace[Method]>[0];

interface DiskFile {
  bytes: Uint8Array<ArrayBuffer>;
  sha256: string;
  modifiedAt: number;
}

/** A folder on the disk to which the user has given the client access. */
interface Folder {
  workspace: DesktopWorkspace;
  ignored: string[];
  /** Data that the client stores together with the folder. */
  state?: unknown;
  files: DiskFiles<DiskFile>;
}

/** A folder as text, from which the next page can restore it. */
export interface LeftFolder extends Omit<Folder, 'files'> {
  /** Contents in Base64, by path. */
  files: Record<string, string>;
}

/** Lets a test change the folders of the computer, as the user can do outside the client. */
export interface ProjectFolders {
  /** Sets the folder that the user chooses next. Without a name, the user cancels the dialog. */
  choose(name?: string, texts?: Record<string, string>): void;
  /** Returns the texts of a folder's files, by path. */
  textsOf(name: string): Record<string, string>;
  write(name: string, path: string, text: string): void;
  /** Returns the text of a file. Some kinds of disk ignore the letter case of the path. */
  textAt(name: string, path: string): string | undefined;
  rename(name: string, path: string, next: string): void;
  remove(name: string, path: string): void;
  leave(): LeftFolder[];
}

/**
 * The code goes into the message itself, as in "[conflict] The file has changed", so it can be
 * read wherever the message arrives.
 */
const refusal = (code: string, text: string) => new Error(`[${code}] ${text}`);

const textOf = ({ bytes }: DiskFile) => new TextDecoder().decode(bytes);

/**
 * Encodes text as UTF-8 and copies the bytes, so later changes to the caller's array don't reach
 * the file. The hash is computed only here: replace a file to change it, because editing its bytes
 * would leave the hash behind.
 */
const toFile = (content: Uint8Array | string): DiskFile => {
  const bytes = typeof content === 'string' ? new TextEncoder().encode(content) : content;
  return {
    bytes: Uint8Array.from(bytes),
    sha256: bytesToHex(sha256(bytes)),
    modifiedAt: Date.now(),
  };
};

/** Returns a function that tests whether a pattern such as "*.log" or "drafts" fits a path or a part of it. */
function matcher(pattern: string): (path: string) => boolean {
  // Trailing slashes are dropped, and all special characters of regular expressions are escaped
  // except the asterisk, which the next step needs.
  const plain = pattern.replace(/\/+$/, '').replaceAll(/[.+?^${}()|[\]\\]/g, String.raw`\$&`);
  // Asterisks stand for any characters but a slash, and a match has to fill whole parts of the
  // path. "*.log" becomes (^|/)[^/]*\.log(/|$), which fits "logs/a.log" but not "a.log.txt".
  const expression = new RegExp(`(^|/)${plain.replaceAll(/\*+/g, '[^/]*')}(/|$)`);
  return (path) => expression.test(path);
}

/**
 * Throws if a path leads out of the folder. Other members of the project choose the paths, so they can't be trusted.
 */
function placeBelow(path: string): string {
  // Both kinds of slash separate parts, so "a\..\b" is refused like "a/../b". A name such as
  // "a..b" passes, because only a whole part counts.
  const parts = path.split(/[\\/]/);
  if (/^([a-z]:)?[\\/]/i.test(path) || parts.includes('..'))
    throw refusal('path_outside', 'The path leads out of the folder');
  return path;
}

/** Simulates project folders in memory. Uploads and downloads send real requests. */
export function projectFolders(
  closedFolders: LeftFolder[] = [],
  deviceId = 'this-computer',
  disk: DiskKind = 'exact',
) {
  // The files are built anew from their contents, so their modification time is the time of this
  // call.
  const folders = new Map<string, Folder>(
    closedFolders.map(({ files, ...folder }) => [
      folder.workspace.workspaceId,
      {
        ...folder,
        files: new DiskFiles(
          disk,
          Object.entries(files).map(([path, bytes]) => [path, toFile(fromBase64(bytes))] as const),
        ),
      },
    ]),
  );
  let count = folders.size;
  // Until a test chooses something else, a pick yields an empty folder with this name. The choice
  // isn't used up: a second pick yields another folder with the same texts.
  let choice: { name: string; texts: Record<string, string> } | undefined = {
    name: 'Folder',
    texts: {},
  };

  // Returns the stored folder and not a copy, so that the setters below can change it in place.
  const folderOf = ({ workspaceId }: { workspaceId: string }) => {
    const folder = folders.get(workspaceId);
    if (!folder) throw refusal('unknown_workspace', 'There is no such folder');
    return folder;
  };
  // Names can repeat, and then the folder added first is found. An unknown name ends in a
  // TypeError, so tests must pick the folder first.
  const named = (name: string) =>
    [...folders.values()].find(({ workspace }) => workspace.name === name)!.files;
  // An unknown folder is reported before a bad path, and a bad path before a missing file.
  const fileOf = (query: { workspaceId: string; path: string }) => {
    const file = folderOf(query).files.get(placeBelow(query.path));
    if (!file) throw refusal('not_found', 'There is no such file');
    return file;
  };
  /** Returns the files that the project's rules don't ignore, sorted by path. */
  const shown = (query: { workspaceId: string }) => {
    const { files, ignored } = folderOf(query);
    const isIgnored = ignored.map(matcher);
    // Strings are compared by code units and not by locale, which gives the same order on each
    // computer. The cursors of `files` are positions in a list that follows this order.
    return [...files]
      .filter(([path]) => !isIgnored.some((matches) => matches(path)))
      .toSorted(([one], [other]) => (one < other ? -1 : 1));
  };
  // The check comes first, so a refused path leaves the files as they were.
  const put = (files: DiskFiles<DiskFile>, path: string, file: DiskFile) => {
    if (!files.hasRoomFor(path)) throw refusal('internal', 'There is a folder, or a file above it');
    files.set(path, file);
  };
  // Without a hash there is no check. With one, a missing file is a conflict, too, because the
  // caller expected contents that are gone.
  const expect = (file: DiskFile | undefined, hash?: string) => {
    if (hash && file?.sha256 !== hash) throw refusal('conflict', 'The file has changed');
  };

  const folderControl: ProjectFolders = {
    choose: (name, texts = {}) => void (choice = name === undefined ? undefined : { name, texts }),
    textsOf: (name) =>
      Object.fromEntries([...named(name)].map(([path, file]) => [path, textOf(file)])),
    write: (name, path, text) => put(named(name), path, toFile(text)),
    textAt(name, path) {
      const file = named(name).get(path);
      return file && textOf(file);
    },
    rename(name, path, next) {
      const files = named(name);
      const file = files.get(path)!;
      // The old path is freed first, so that the file can't stand in its own way, as when "notes"
      // becomes "notes/a.txt". If the new path is refused, the same file goes back to its old
      // place.
      files.delete(path);
      try {
        put(files, next, file);
      } catch (failure) {
        files.set(path, file);
        throw failure;
      }
    },
    remove: (name, path) => void named(name).delete(path),
    // Workspace, rules and state are cloned, so later changes to the open folders don't alter the
    // result. Hashes and times are left out, since the next start derives them again.
    leave: () =>
      [...folders.values()].map(({ files, ...folder }) => ({
        ...structuredClone(folder),
        files: Object.fromEntries([...files].map(([path, { bytes }]) => [path, toBase64(bytes)])),
      })),
  };

  const behaviour = {
    identity: () => ({ deviceId, deviceName: 'Studio desk' }),
    pick({ tag, ignore = [] }: Input<'pick'>) {
      // Cancelling isn't an error: the answer merely has no workspace.
      if (!choice) return {};
      // The number continues after the restored folders. With two of them, the first pick gets
      // "folder-3", and `createdAt` is 3 and not a clock time.
      const workspaceId = `folder-${(count += 1)}`;
      const { name, texts } = choice;
      const workspace = { workspaceId, name, tag, createdAt: count, scriptsAllowed: false };
      const files = new DiskFiles(
        disk,
        Object.entries(texts).map(([path, text]) => [path, toFile(text)] as const),
      );
      folders.set(workspaceId, { workspace, ignored: ignore, files });
      return { workspace };
    },
    // These are the stored objects, so a later `setTag` also changes a list that was returned
    // earlier, unless the caller has cloned it.
    list: () => ({ workspaces: [...folders.values()].map(({ workspace }) => workspace) }),
    // Releasing an unknown folder returns false and doesn't throw, unlike the other calls that
    // take a workspace ID.
    release: ({ workspaceId }: Input<'release'>) => ({ released: folders.delete(workspaceId) }),
    setIgnore: (change: Input<'setIgnore'>) => void (folderOf(change).ignored = change.rules),
    setTag: (change: Input<'setTag'>) => ({
      workspace: Object.assign(folderOf(change).workspace, { tag: change.tag }),
    }),
    setScriptsAllowed: (change: Input<'setScriptsAllowed'>) => ({
      workspace: Object.assign(folderOf(change).workspace, { scriptsAllowed: change.allowed }),
    }),
    files(query: Input<'files'>) {
      const { dir, depth, limit, cursor = '0' } = query;
      // An empty `dir` stays an empty prefix and lists from the top. "src" becomes "src/", which
      // keeps "src2/a.ts" out.
      const prefix = placeBelow(dir) && `${dir}/`;
      const found = new Map<string, { isDir: boolean; size: number; modifiedAt: number }>();
      for (const [path, { bytes, modifiedAt }] of shown(query)) {
        if (!path.startsWith(prefix)) continue;
        // Folders aren't stored, so they are derived from the paths of files. From the top,
        // "a/b/c.txt" has three parts. With a depth of 2 it yields the folders "a" and "a/b" but
        // not the file, and with a depth of 3 the file as well. The map keeps one entry for a
        // folder that several files share, with the time of the last of them in path order.
        const parts = path.slice(prefix.length).split('/');
        const reached = prefix + parts.slice(0, depth).join('/');
        const isDir = parts.length > depth;
        for (let length = 1; length < Math.min(parts.length, depth + 1); length += 1)
          found.set(prefix + parts.slice(0, length).join('/'), {
            isDir: true,
            size: 0,
            modifiedAt,
          });
        if (!isDir) found.set(reached, { isDir, size: bytes.length, modifiedAt });
      }
      const entries = [...found].map(([path, entry]) => ({ path, ...entry }));
      // The cursor is the position of the next entry, as text. Five entries with a limit of 2 give
      // the cursors "2" and "4", and then none. Each page computes the list anew, so changes
      // between two pages can shift it.
      const end = Number(cursor) + limit;
      return {
        entries: entries.slice(Number(cursor), end),
        cursor: end < entries.length ? String(end) : undefined,
      };
    },
    search(query: Input<'search'>) {
      const { regex, caseSensitive, glob = '*', limit } = query;
      const text = regex
        ? query.query
        : query.query.replaceAll(/[.*+?^${}()|[\]\\]/g, String.raw`\$&`);
      // Without the "g" flag, `test` keeps no position between lines, so one expression can serve
      // all of them.
      const pattern = new RegExp(text, caseSensitive ? '' : 'i');
      // The glob follows the same rules as the ignore patterns, so "src" selects everything below
      // a folder of that name.
      const files = shown(query).filter(([path]) => matcher(glob)(path));
      const hits = files.flatMap(([path, file]) =>
        textOf(file)
          .split('\n')
          .flatMap((line, index) =>
            pattern.test(line) ? { path, line: index + 1, text: line } : [],
          ),
      );
      // All hits are collected before the cut. Three hits with a limit of 2 count as truncated,
      // but two don't.
      return {
        hits: hits.slice(0, limit),
        scannedFiles: files.length,
        truncated: hits.length > limit,
      };
    },
    read(query: Input<'read'>) {
      const file = fileOf(query);
      // The limit counts bytes and not characters, and a file of exactly that size may still be
      // read.
      if (file.bytes.length > (query.maxBytes ?? Infinity)) throw refusal('too_large', 'Too large');
      // A zero byte marks the contents as binary.
      if (file.bytes.includes(0)) throw refusal('unsupported_format', 'This is no text');
      const { sha256: hash, modifiedAt } = file;
      return { content: textOf(file), sha256: hash, size: file.bytes.length, modifiedAt };
    },
    write({ content, expectSha256, ...query }: Input<'write'>) {
      const { files } = folderOf(query);
      const before = files.get(placeBelow(query.path));
      // Compared before anything is stored, so a conflict leaves the newer contents in place.
      expect(before, expectSha256);
      const file = toFile(content);
      put(files, query.path, file);
      return { sha256: file.sha256, size: file.bytes.length, created: !before };
    },
    /** Runs no script, but returns the command as its output. */
    run(query: Input<'run'>) {
      if (!folderOf(query).workspace.scriptsAllowed)
        throw refusal('scripts_disabled', 'Scripts are not allowed');
      // Called only for its refusals: the script must exist inside the folder.
      fileOf({ ...query, path: query.script });
      const stdout = [query.interpreter, query.script, ...query.args].join(' ');
      const ending = { exitCode: 0, truncated: false, timedOut: false, durationMs: 1 };
      return { ...ending, stdout, stderr: '' };
    },
    cancel: () => ({ cancelled: true }),
    stats(query: Input<'stats'>) {
      const sizes = shown(query).map(([, { bytes }]) => bytes.length);
      return { fileCount: sizes.length, totalBytes: sizes.reduce((sum, size) => sum + size, 0) };
    },
    scan: (query: Input<'scan'>) => ({
      files: shown(query).map(([path, { bytes, sha256: hash, modifiedAt }]) => ({
        path,
        sha256: hash,
        size: bytes.length,
        modifiedAt,
      })),
      tooLarge: [] as string[],
      truncated: false,
    }),
    getState: (query: Input<'getState'>) => ({ state: folderOf(query).state }),
    setState: (change: Input<'setState'>) => void (folderOf(change).state = change.state),
    async upload({ url, formFields, fileField, ...query }: Input<'upload'>) {
      const file = fileOf(query);
      // The caller names the contents it means to send. If the file has changed since, nothing is
      // uploaded.
      expect(file, query.sha256);
      const form = new FormData();
      for (const [name, value] of Object.entries(formFields)) form.append(name, value);
      // Keep the file as the last field, since a receiver that reads the form in order may need
      // the other fields before it.
      form.append(fileField, new Blob([file.bytes]));
      const { ok, status } = await fetch(url, { method: 'POST', body: form });
      // An HTTP error is returned for the caller to judge, whereas a download throws on it.
      return { ok, status };
    },
    async download({ url, expectSha256, ...query }: Input<'download'>) {
      // Checked before the request, so a bad path causes no traffic.
      placeBelow(query.path);
      const answer = await fetch(url);
      if (!answer.ok) throw refusal('network', `HTTP ${answer.status}`);
      const file = toFile(new Uint8Array(await answer.arrayBuffer()));
      // The contents must have the announced hash before the folder is touched. The present file
      // is compared only after the transfer, so a change made in the meantime is noticed and not
      // overwritten.
      if (file.sha256 !== query.sha256) throw refusal('network', 'The download is incomplete');
      const { files } = folderOf(query);
      expect(files.get(query.path), expectSha256);
      put(files, query.path, file);
    },
    remove({ expectSha256, ...query }: Input<'remove'>) {
      // A missing file is refused even without a hash. This also checks the path, which the next
      // line uses as it is.
      expect(fileOf(query), expectSha256);
      folderOf(query).files.delete(query.path);
    },
    stat(query: Input<'stat'>) {
      const { files } = folderOf(query);
      const path = placeBelow(query.path);
      return { exists: files.has(path) || files.isFolder(path) };
    },
  };
  return { behaviour, folders: folderControl };
}
