import { createSerialQueue } from '#base/createSerialQueue.ts';
import { truncate } from '#base/truncate.ts';
import type { DesktopPlugins } from '#hosts/desktop/contract.ts';
import { findFreeCopy } from './conflictCopy.ts';
import type { LocalFailure, LocalFailureName } from './localTools.ts';
import { foldersAbove, looseName } from './sameName.ts';
import { localFailure, mapShellError } from './shellFailure.ts';
import type { PullOrder, SyncBridge } from './syncBridge.ts';
import {
  changeBaseline,
  emptySha256,
  isSha256,
  isValidBaselineUpdate,
  mostBaselineChanges,
  parseSyncState,
} from './syncState.ts';

type Workspace = DesktopPlugins['Workspace'];

const changedSince = '文件在读取后已被修改';
const invalid = () => localFailure('invalid_argument', '参数不合法');

/** Errors of shells that can't write a text into a file of another type, such as an image. */
const ofOtherKind = new Set<LocalFailureName>(['unsupported_format', 'invalid_argument']);

const cleanLabel = (label = '') => truncate(label.trim(), 40).replaceAll(/[\\/:*?"<>|]/g, '');

/** Creates the functions that transfer files between a project's folder and the cloud. */
export function createSyncBridge(
  workspace: Workspace,
  /** Returns the id of the project's folder, or undefined if the project has none. */
  findFolder: (projectId: string) => Promise<string | undefined>,
): SyncBridge {
  const updates = createSerialQueue();
  const downloads = createSerialQueue();

  /** Runs work in the project's folder. Returns errors of the shell instead of throwing them. */
  async function inFolder<Result>(
    projectId: string,
    work: (workspaceId: string) => Promise<Result>,
  ): Promise<Result | LocalFailure> {
    const workspaceId = await findFolder(projectId);
    if (!workspaceId) return notBound();
    return work(workspaceId).catch(mapShellError);
  }

  const stateOf = async (workspaceId: string) =>
    parseSyncState((await workspace.getState({ workspaceId })).state);

  const isThere = async (workspaceId: string, path: string) =>
    (await workspace.stat({ workspaceId, path })).exists;

  /** Returns a free path for a conflict copy, such as "docs/plan (label).md". */
  const freeCopyPath = (workspaceId: string, { path, taken }: PullOrder, label: string) =>
    findFreeCopy(
      path,
      label,
      async (copy) => !taken?.has(looseName(copy)) && !(await isThere(workspaceId, copy)),
    );

  /**
   * Downloads a new file. An empty file reserves its name first, so that the download can't replace a file that the
   * user saves at the same time.
   */
  async function downloadNew(workspaceId: string, path: string, { url, sha256 }: PullOrder) {
    const empty = { workspaceId, path, content: '', encoding: 'utf8', textOnly: true } as const;
    const expectSha256 = await workspace.write(empty).then(
      () => emptySha256,
      async (failure: unknown) => {
        // Some shells can't create this empty file. Then download the file without reserving its name.
        if (ofOtherKind.has(mapShellError(failure).failure)) return undefined;
        const folder = foldersAbove(path).at(-1);
        if (folder !== undefined && !(await isThere(workspaceId, folder))) return undefined;
        // After any other error, don't download the file. The download could overwrite a file that the user saves at
        // the same time.
        throw failure;
      },
    );
    try {
      await workspace.download({ workspaceId, path, url, sha256, expectSha256 });
    } catch (failure) {
      if (expectSha256)
        await workspace.remove({ workspaceId, path, expectSha256 }).catch(() => undefined);
      throw failure;
    }
  }

  async function download(workspaceId: string, order: PullOrder) {
    const { path, url, sha256, expectedLocalSha256: expectSha256 } = order;
    const label = cleanLabel(order.conflictLabel);
    const target = label ? await freeCopyPath(workspaceId, order, label) : path;
    if (!target) return localFailure('internal', '无法生成冲突副本的文件名');
    const isReplaced = !label && (await isThere(workspaceId, path));
    // The user has created this file after the sync began, so keep it.
    if (isReplaced && !expectSha256) return localFailure('conflict', changedSince);
    if (isReplaced) await workspace.download({ workspaceId, path, url, sha256, expectSha256 });
    else await downloadNew(workspaceId, target, order);
    return { ok: true as const, path: target };
  }

  return {
    async begin(projectId) {
      const first = await findFolder(projectId);
      const findSame = async (path: string) =>
        (await findFolder(path)) === first ? first : undefined;
      return createSyncBridge(workspace, findSame);
    },

    scan: (projectId) =>
      inFolder(projectId, async (workspaceId) => {
        const { files, tooLarge, truncated } = await workspace.scan({ workspaceId });
        const scanned = files.map(({ size, ...file }) => ({ ...file, sizeBytes: size }));
        return { ok: true as const, files: scanned, tooLarge, truncated };
      }),

    async exists(projectId, path) {
      const workspaceId = await findFolder(projectId);
      return workspaceId === undefined || isThere(workspaceId, path).catch(() => true);
    },

    async baseline(projectId) {
      const workspaceId = await findFolder(projectId);
      if (!workspaceId) return { entries: {}, lastSyncAt: 0 };
      const { baseline, sent, lastSyncAt, ignoreRules } = await stateOf(workspaceId);
      return { entries: baseline, sent, lastSyncAt, ignoreRules };
    },

    async updateBaseline(projectId, changes, lastSyncAt, ignoreRules) {
      const workspaceId = await findFolder(projectId);
      if (!workspaceId || changes.length > mostBaselineChanges) return false;
      if (!changes.every(isValidBaselineUpdate)) return false;
      await updates.inTurn(async () => {
        const state = changeBaseline(await stateOf(workspaceId), changes, lastSyncAt, ignoreRules);
        await workspace.setState({ workspaceId, state });
      }, workspaceId);
      return true;
    },

    upload: (projectId, path, sha256, { url, fields }) =>
      inFolder(projectId, async (workspaceId) => {
        if (!isSha256(sha256) || typeof url !== 'string') return invalid();
        const { ok, status } = await workspace.upload({
          workspaceId,
          path,
          sha256,
          url,
          method: 'POST',
          formFields: fields,
          fileField: 'file',
        });
        return ok ? { ok, path } : localFailure('internal', `上传失败（${status}）`);
      }),

    pull: (projectId, order) =>
      inFolder(projectId, async (workspaceId) => {
        const { sha256, expectedLocalSha256 } = order;
        const isExpectationValid = expectedLocalSha256 === '' || isSha256(expectedLocalSha256);
        if (!isSha256(sha256) || !isExpectationValid) return invalid();
        // The disk may treat two names as the same file. Download such files one after another, so that the second
        // download finds the first file.
        return downloads.inTurn(
          () => download(workspaceId, order),
          `${workspaceId} ${looseName(order.path)}`,
        );
      }),

    trash: (projectId, path, expectSha256) =>
      inFolder(projectId, async (workspaceId) => {
        if (!isSha256(expectSha256)) return invalid();
        await workspace.remove({ workspaceId, path, expectSha256 });
        return { ok: true, path };
      }),
  };
}

export const notBound = (): LocalFailure =>
  localFailure('project_not_bound', '本设备未绑定该项目的本地文件夹');
