import type { DesktopPlugins } from '#hosts/desktop/contract.ts';
import { truncate } from '#base/truncate.ts';
import { createSerialQueue } from '#base/createSerialQueue.ts';
import { findFreeCopy } from './conflictCopy.ts';
import type { LocalFailure, LocalFailureName } from './localTools.ts';
import { localFailure, mapShellError } from './shellFailure.ts';
import { foldersAbove, looseName } from './sameName.ts';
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

/** How the shell refuses to write what is no text. */
const ofOtherKind = new Set<LocalFailureName>(['unsupported_format', 'invalid_argument']);

const cleanLabel = (label = '') => truncate(label.trim(), 40).replaceAll(/[\\/:*?"<>|]/g, '');

/** Moves files between the project's folder and the cloud. */
export function createSyncBridge(
  workspace: Workspace,
  /** The folder of a project. */
  findFolder: (projectId: string) => Promise<string | undefined>,
): SyncBridge {
  const updates = createSerialQueue();
  const downloads = createSerialQueue();

  /** Does something in the project's folder. What the shell refuses is an answer. */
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

  /** "docs/plan (label).md", or "docs (label)/plan.md" where a file has the name of the folder. */
  async function freeCopyPath(workspaceId: string, order: PullOrder, label: string) {
    const { path, blockedAt = path, taken } = order;
    const inside = path.slice(blockedAt.length);
    const free = await findFreeCopy(blockedAt, label, async (start) => {
      const copy = start + inside;
      const made = [copy, ...foldersAbove(copy)].filter((each) => each.length > blockedAt.length);
      const isTaken = made.some((each) => taken?.has(looseName(each)));
      return !isTaken && !(await isThere(workspaceId, copy));
    });
    return free && free + inside;
  }

  /** Keeps the name with an empty file: whoever saves another one there while this one comes is noticed by it. */
  async function downloadNew(workspaceId: string, path: string, { url, sha256 }: PullOrder) {
    const empty = { workspaceId, path, content: '', encoding: 'utf8', textOnly: true } as const;
    const expectSha256 = await workspace.write(empty).then(
      () => emptySha256,
      async (failure: unknown) => {
        // The shell may write texts only, and only into folders that are there.
        if (ofOtherKind.has(mapShellError(failure).failure)) return undefined;
        const folder = foldersAbove(path).at(-1);
        if (folder !== undefined && !(await isThere(workspaceId, folder))) return undefined;
        // It refuses the place. Somebody may save a file there while this one comes.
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
    // Whoever made it while the sync ran wants to keep it.
    if (isReplaced && !expectSha256) return localFailure('conflict', changedSince);
    if (isReplaced) await workspace.download({ workspaceId, path, url, sha256, expectSha256 });
    else await downloadNew(workspaceId, target, order);
    return { ok: true as const, path: target };
  }

  return {
    async begin(projectId) {
      const first = await findFolder(projectId);
      const findSame = async (asked: string) =>
        (await findFolder(asked)) === first ? first : undefined;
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
      const { baseline, sent, lastSyncAt } = await stateOf(workspaceId);
      return { entries: baseline, sent, lastSyncAt };
    },

    async updateBaseline(projectId, changes, lastSyncAt) {
      const workspaceId = await findFolder(projectId);
      if (!workspaceId || changes.length > mostBaselineChanges) return false;
      if (!changes.every(isValidBaselineUpdate)) return false;
      await updates.inTurn(async () => {
        const state = changeBaseline(await stateOf(workspaceId), changes, lastSyncAt);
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
        // Two names may be one for the disk: the second looks when the first is there.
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
