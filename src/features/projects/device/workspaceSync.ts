import type { DesktopPlugins } from '#hosts/desktop/contract.ts';
import { cutText } from '#base/cutText.ts';
import { atMost } from '#base/atMost.ts';
import { oneAfterAnother } from '#base/oneAfterAnother.ts';
import { conflictCopyName } from './conflictCopy.ts';
import type { LocalFailure } from './localTools.ts';
import { localFailure, mapShellError } from './shellFailure.ts';
import { isSameFile, looseName } from './sameName.ts';
import type { BaselineChange, PullOrder, SyncBridge } from './syncBridge.ts';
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

const cleanLabel = (label = '') => cutText(label.trim(), 40).replaceAll(/[\\/:*?"<>|]/g, '');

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
  const downloads = oneAfterAnother();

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

  const changeCommon = (
    workspaceId: string,
    changes: readonly BaselineChange[],
    lastSyncAt = 0,
  ): Promise<void> =>
    updates.inTurn(async () => {
      const state = changeBaseline(await stateOf(workspaceId), changes, lastSyncAt);
      await workspace.setState({ workspaceId, state });
    }, workspaceId);

  /**
   * Looks for what both sides had in common and the scan does not name. Some of it is there: the rules leave it out, or
   * the disk takes its name for another one.
   */
  async function findMissing(workspaceId: string, scanned: readonly string[]) {
    const { baseline } = await stateOf(workspaceId);
    const exact = new Set(scanned);
    const byName = new Map(scanned.map((path) => [looseName(path), path]));
    // A disk takes a file for there when a folder has its name now.
    const folders = new Set(scanned.flatMap(foldersAbove).map(looseName));
    const missing = Object.keys(baseline).filter(
      (path) => !exact.has(path) && !folders.has(looseName(path)),
    );
    const ignored: string[] = [];
    const hidden: BaselineChange[] = [];
    const knownAs = new Map<string, string>();
    const inTurn = atMost(looksAtOnce);
    async function look(path: string): Promise<void> {
      const namesake = byName.get(looseName(path));
      const isWrittenAnew = namesake && !Object.hasOwn(baseline, namesake);
      // Whoever has changed the capitals of a file's name wants the others to see it.
      if (isWrittenAnew && !isSameFile(namesake, path)) return;
      // What the shell can't say anything about is not deleted either.
      const isThere = await workspace.stat({ workspaceId, path }).then(
        ({ exists }) => exists,
        () => true,
      );
      if (!isThere) return;
      if (isWrittenAnew) knownAs.set(namesake, path);
      else if (namesake) hidden.push({ path, sha256: '' });
      else ignored.push(path);
    }
    await Promise.all(missing.map((path) => inTurn(() => look(path))));
    // Two files of which the disk has one: the other comes anew, under a name that has room.
    if (hidden.length > 0) await changeCommon(workspaceId, hidden);
    return { ignored, knownAs };
  }

  async function freeCopyPath(workspaceId: string, { path, taken }: PullOrder, label: string) {
    for (let number = 1; number <= 999; number += 1) {
      const copy = conflictCopyName(path, label, number);
      if (taken?.has(looseName(copy))) continue;
      if (!(await workspace.stat({ workspaceId, path: copy })).exists) return copy;
    }
    return undefined;
  }

  async function download(workspaceId: string, order: PullOrder) {
    const { path, url, sha256, expectedLocalSha256 } = order;
    const label = cleanLabel(order.conflictLabel);
    const target = label ? await freeCopyPath(workspaceId, order, label) : path;
    if (!target) return localFailure('internal', '无法生成冲突副本的文件名');
    const isThere = !label && (await workspace.stat({ workspaceId, path })).exists;
    // Whoever made it while the sync ran wants to keep it.
    if (isThere && !expectedLocalSha256) return localFailure('conflict', changedSince);
    const expectSha256 = isThere ? expectedLocalSha256 : undefined;
    await workspace.download({ workspaceId, path: target, url, sha256, expectSha256 });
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
        const paths = [...scanned.map(({ path }) => path), ...tooLarge];
        if (truncated) return { ok: true as const, files: scanned, tooLarge, truncated };
        const { ignored, knownAs } = await findMissing(workspaceId, paths);
        const named = scanned.map((file) => ({
          ...file,
          path: knownAs.get(file.path) ?? file.path,
        }));
        return { ok: true as const, files: named, tooLarge, ignored, truncated };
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
      await changeCommon(workspaceId, changes, lastSyncAt);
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
