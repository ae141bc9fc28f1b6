import { ifFree } from '#base/locks.ts';
import { singleFlight } from '#base/singleFlight.ts';
import { createSessionStore } from '#transport/session/sessionStore.ts';
import { snapshotApi } from '../api.ts';
import {
  SnapshotSyncError,
  type SnapshotSyncProgress,
  type SnapshotSyncSummary,
} from './syncReport.ts';
import { devicePlatform } from './deviceIdentity.ts';
import { getProjectsBridge } from './projectsBridge.ts';
import type { SnapshotSyncOptions, SyncDoubt } from './syncRun.ts';
import { takeOverIgnoreRules } from './takeOverIgnoreRules.ts';

/** The sync waits for the answer. */
interface SyncQuestion {
  doubt: SyncDoubt;
  /** Of files. */
  count: number;
  answer: (isWanted: boolean) => void;
}

/** How the sync of a project's folder stands. */
interface FolderSync {
  /** Present while a sync runs. */
  progress?: SnapshotSyncProgress;
  question?: SyncQuestion;
  /** Of the last sync that came to its end. */
  summary?: SnapshotSyncSummary;
  /** Why the last sync broke off, until its user has read it. */
  failure?: unknown;
}

/** The syncs of all folders. They go on when their page is left, and whoever comes back to it finds them. */
export const useFolderSyncs = createSessionStore(
  () => ({ syncs: {} as Record<string, FolderSync> }),
  (set, _get, signal) => {
    const change = (projectId: string, step: FolderSync) =>
      set(({ syncs }) => ({ syncs: { ...syncs, [projectId]: { ...syncs[projectId], ...step } } }));

    /** Nobody answers any more when the session has ended: nothing is done then. */
    const ask = (projectId: string, doubt: SyncDoubt, count: number) =>
      new Promise<boolean>((resolve) => {
        function answer(isWanted: boolean): void {
          signal.removeEventListener('abort', decline);
          change(projectId, { question: undefined });
          resolve(isWanted);
        }
        const decline = () => answer(false);
        if (signal.aborted) return decline();
        signal.addEventListener('abort', decline);
        change(projectId, { question: { doubt, count, answer } });
      });

    async function run(
      projectId: string,
      options: Pick<SnapshotSyncOptions, 'deviceId' | 'deviceName' | 'conflictLabel'>,
    ) {
      const bridge = getProjectsBridge()?.sync;
      if (!bridge) return undefined;
      const { syncProjectSnapshot } = await import('./snapshotSync.ts');
      await takeOverIgnoreRules(projectId);
      return syncProjectSnapshot(projectId, {
        ...options,
        platform: devicePlatform(),
        api: snapshotApi,
        bridge,
        confirm: (doubt, count) => ask(projectId, doubt, count),
        onProgress: (progress) => change(projectId, { progress }),
      });
    }

    return {
      /** Whoever asks while a sync of the folder runs gets its result. Nothing when it was stopped, or has broken off. */
      syncFolder: singleFlight(
        async (projectId: string, options: Parameters<typeof run>[1]) => {
          const progress = { phase: 'scanning', done: 0, total: 0 } as const;
          change(projectId, { progress, failure: undefined });
          try {
            const done = await ifFree(`vorlane.folder.${projectId}`, () => run(projectId, options));
            if (!done) throw new SnapshotSyncError('projects.cloud.elsewhere');
            if (done.result) change(projectId, { summary: done.result });
            return done.result;
          } catch (failure) {
            change(projectId, { failure });
            return undefined;
          } finally {
            change(projectId, { progress: undefined });
          }
        },
        (projectId) => projectId,
      ),

      forgetFailure: (projectId: string) => change(projectId, { failure: undefined }),
    };
  },
);
