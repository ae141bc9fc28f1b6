import type { DesktopPlugins } from '#hosts/desktop/contract.ts';
import { atMost } from '#base/atMost.ts';
import { oneAfterAnother } from '#base/oneAfterAnother.ts';
import { conflictCopyName } from './conflictCopy.ts';
import type { LocalFailure } from './localTools.ts';
import { localFailure, mapShellError } from './shellFailure.ts';
import type { SyncBridge } from './syncBridge.ts';
import {
  changeBaseline,
  isSha256,
  isValidBaselineUpdate,
  mostBaselineChanges,
  parseSyncState,
} from './syncState.ts';

type Workspace = DesktopPlugins['Workspace'];

const changedSince = '文件在读取后已被修改';
const looksAtOnce = 8;
const invalid = () => localFailure('invalid_argument', '参数不合法');

const cleanLabel = (label = '') =>
  label
    .trim()
    .slice(0, 40)
    .replaceAll(/[\\/:*?"<>|]/g, '');

const lower = (path: string) => path.toLowerCase();

/** "a/b" and "a" for "a/b/c". */
const foldersAbove = (path: string) =>
  path.split('/').flatMap((_, depth, parts) => (depth > 0 ? parts.slice(0, depth).join('/') : []));

/** Moves files between the project's folder and the cloud. */
export function createSyncBridge(
  workspace: Workspace,
  /** The folder of a project. */
  findFolder: (projectId: string) => Promise<string | undefined>,
): SyncBridge {
  const updates = oneAfterAnother();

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

  /** What both sides had in common and the scan leaves out, though it is there: nobody has deleted it. */
  async function findIgnored(workspaceId: string, scanned: readonly string[]): Promise<string[]> {
    const { baseline } = await stateOf(workspaceId);
    // A disk takes a file for there when a folder has its name now, and many do when only its capitals have changed.
    const seen = new Set(scanned.flatMap((path) => [path, ...foldersAbove(path)]).map(lower));
    const missing = Object.keys(baseline).filter((path) => !seen.has(lower(path)));
    const inTurn = atMost(looksAtOnce);
    const look = async (path: string) => (await workspace.stat({ workspaceId, path })).exists;
    // What the shell can't say anything about is not deleted either.
    const looks = missing.map((path) => inTurn(() => look(path).catch(() => true)));
    const isThere = await Promise.all(looks);
    return missing.filter((_, index) => isThere[index]);
  }

  async function freeCopyPath(workspaceId: string, path: string, label: string) {
    for (let number = 1; number <= 999; number += 1) {
      const copy = conflictCopyName(path, label, number);
      if (!(await workspace.stat({ workspaceId, path: copy })).exists) return copy;
    }
    return undefined;
  }

  return {
    scan: (projectId) =>
      inFolder(projectId, async (workspaceId) => {
        const { files, tooLarge, truncated } = await workspace.scan({ workspaceId });
        const scanned = files.map(({ size, ...file }) => ({ ...file, sizeBytes: size }));
        const paths = [...scanned.map(({ path }) => path), ...tooLarge];
        const ignored = truncated ? [] : await findIgnored(workspaceId, paths);
        return { ok: true as const, files: scanned, tooLarge, ignored, truncated };
      }),

    async baseline(projectId) {
      const workspaceId = await findFolder(projectId);
      if (!workspaceId) return { entries: {}, lastSyncAt: 0 };
      const { baseline, lastSyncAt } = await stateOf(workspaceId);
      return { entries: baseline, lastSyncAt };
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
        const { path, url, sha256, expectedLocalSha256 } = order;
        const isExpectationValid = expectedLocalSha256 === '' || isSha256(expectedLocalSha256);
        if (!isSha256(sha256) || !isExpectationValid) return invalid();
        const label = cleanLabel(order.conflictLabel);
        const target = label ? await freeCopyPath(workspaceId, path, label) : path;
        if (!target) return localFailure('internal', '无法生成冲突副本的文件名');
        const isThere = !label && (await workspace.stat({ workspaceId, path })).exists;
        // Whoever made it while the sync ran wants to keep it.
        if (isThere && !expectedLocalSha256) return localFailure('conflict', changedSince);
        const expectSha256 = isThere ? expectedLocalSha256 : undefined;
        await workspace.download({ workspaceId, path: target, url, sha256, expectSha256 });
        return { ok: true, path: target };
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
