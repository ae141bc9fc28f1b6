import { ifFree } from '#base/locks.ts';
import { singleFlight } from '#base/singleFlight.ts';
import { createSessionStore } from '#transport/session/sessionStore.ts';
import { snapshotApi } from '../api.ts';
import { devicePlatform } from './deviceIdentity.ts';
import { getProjectsBridge } from './projectsBridge.ts';
import type { SnapshotSyncOptions, SyncDoubt } from './syncAccess.ts';
import {
  SnapshotSyncError,
  type SnapshotSyncProgress,
  type SnapshotSyncSummary,
} from './syncReport.ts';
import { takeOverIgnoreRules } from './takeOverIgnoreRules.ts';

/** A question to the user. The sync waits for the answer. */
interface SyncQuestion {
  doubt: SyncDoubt;
  /** The number of files that the question is about. */
  count: number;
  answer: (isWanted: boolean) => void;
}

/** The state of the sync of a project's folder. */
interface FolderSync {
  /** Set while a sync is running. */
  progress?: SnapshotSyncProgress;
  question?: SyncQuestion;
  /** The result of the last completed sync. */
  summary?: SnapshotSyncSummary;
  /** The error of the last sync, until the user has closed the message about it. */
  failure?: unknown;
}

/** The syncs of all folders. They are stored here because a sync continues when the user leaves its page. */
export const useFolderSyncs = createSessionStore(
  () => ({ syncs: {} as Record<string, FolderSync> }),
  (set, _get, signal) => {
    const change = (projectId: string, step: FolderSync) =>
      set(({ syncs }) => ({ syncs: { ...syncs, [projectId]: { ...syncs[projectId], ...step } } }));

    /** Asks the user a question. When the session ends, the answer is no. */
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
      return syncProjectSnapshot(projectId, {
        ...options,
        ignoreRules: await takeOverIgnoreRules(projectId),
        platform: devicePlatform(),
        api: snapshotApi,
        bridge,
        confirm: (doubt, count) => ask(projectId, doubt, count),
        onProgress: (progress) => change(projectId, { progress }),
      });
    }

    return {
      /**
       * Syncs a project's folder, or waits for a sync that is already running. Returns undefined if the user has
       * declined the sync, or if it has failed.
       */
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
