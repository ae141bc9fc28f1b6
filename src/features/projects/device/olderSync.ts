import type { ProjectsBridge } from './folderContract.ts';
import { localFailure } from './shellFailure.ts';
import type { SyncBridge } from './syncBridge.ts';

/**
 * Adapts the sync of older shells. They overwrite an existing file when they download a new one, and can't limit a sync
 * to one folder.
 */
export function createOlderSync(
  { readFile }: Pick<ProjectsBridge, 'readFile'>,
  sync: Omit<SyncBridge, 'begin' | 'exists'>,
): SyncBridge {
  async function exists(projectId: string, path: string): Promise<boolean> {
    const outcome = await readFile(projectId, { path, maxChars: 1 });
    return outcome.ok || outcome.failure !== 'not_found';
  }
  const bridge: SyncBridge = {
    begin: async () => bridge,
    exists,
    scan: (projectId) => sync.scan(projectId),
    baseline: (projectId) => sync.baseline(projectId),
    updateBaseline: (...change) => sync.updateBaseline(...change),
    upload: (...file) => sync.upload(...file),
    async pull(projectId, { taken: _taken, ...order }) {
      const isNew = !order.conflictLabel && !order.expectedLocalSha256;
      if (isNew && (await exists(projectId, order.path)))
        return localFailure('conflict', '文件在读取后已被修改');
      return sync.pull(projectId, order);
    },
    trash: (...file) => sync.trash(...file),
  };
  return bridge;
}
