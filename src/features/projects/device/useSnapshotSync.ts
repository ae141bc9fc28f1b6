import { useEffect, useEffectEvent } from 'react';
import { isDesktopHost } from '#hosts/facts.ts';
import { useTranslation } from '#i18n/texts.ts';
import { useIsMounted } from '#ui/base/useIsMounted.ts';
import { useLoaded } from '#ui/status/useLoaded.ts';
import { useSaving } from '#ui/toast/useSaving.ts';
import { useToast } from '#ui/toast/useToast.ts';
import { useDesktopProjectStore } from './desktopProjectStore.ts';
import { useFolderSyncs } from './folderSyncs.ts';
import { getProjectsBridge } from './projectsBridge.ts';
import type { SnapshotSyncProgress, SnapshotSyncSummary } from './syncReport.ts';

interface SnapshotSync {
  /** Whether the project has a folder on this computer. */
  available: boolean;
  /** Whether the shell can sync. False for older shells. */
  shellReady: boolean;
  canSync: boolean;
  /** Set while a sync is running. */
  progress?: SnapshotSyncProgress;
  /** The result of the last completed sync. */
  summary?: SnapshotSyncSummary;
  /** Time in milliseconds since the epoch, or 0 if the folder was never synced. */
  lastSyncAt: number;
  sync: () => Promise<void>;
}

/**
 * Returns the state of the sync between the cloud and the project's folder on this computer, and a function that starts
 * a sync.
 */
export function useSnapshotSync(
  projectId: string,
  canEdit: boolean,
  onSynced: () => void,
): SnapshotSync {
  const { t } = useTranslation();
  const show = useToast();
  const { save } = useSaving();
  const device = useDesktopProjectStore((state) => state.device);
  const binding = useDesktopProjectStore(({ bindings }) => bindings[projectId]);
  const { progress, summary } = useFolderSyncs(({ syncs }) => syncs[projectId]) ?? {};
  const syncFolder = useFolderSyncs((state) => state.syncFolder);
  const bridge = getProjectsBridge()?.sync;
  const available = isDesktopHost() && binding !== undefined && device !== undefined;
  const isShown = useIsMounted();
  const { value: baseline, reload } = useLoaded(
    bridge && binding && `${projectId} ${binding.boundAt}`,
    async () => (await bridge!.baseline(projectId)).lastSyncAt,
  );

  function showResult({ failed, conflicts, ...counts }: SnapshotSyncSummary): void {
    const up = counts.uploaded + counts.deletedCloud;
    const down = counts.downloaded + counts.deletedLocal;
    const kind = failed.length + conflicts.length > 0 ? 'info' : 'success';
    if (up + down > 0) show(t('projects.cloud.synced', { up, down }), kind);
    else if (failed.length === 0) show(t('projects.cloud.upToDate'), kind);
    else show(t('projects.cloud.failed', { count: failed.length }), kind);
  }

  async function sync(): Promise<void> {
    if (!bridge || !device || !available || !canEdit) return;
    const options = { ...device, conflictLabel: t('projects.cloud.conflictLabel') };
    await save(async () => {
      const done = await syncFolder(projectId, options);
      if (!done || !isShown()) return;
      void reload();
      showResult(done);
      onSynced();
    });
  }

  // A sync continues when the user leaves the page. After their return, wait for it and show its result.
  const awaitRunningSync = useEffectEvent(() => {
    if (progress) void sync();
  });
  useEffect(() => awaitRunningSync(), [projectId]);

  return {
    available,
    shellReady: bridge !== undefined,
    canSync: available && bridge !== undefined && canEdit,
    progress,
    summary,
    lastSyncAt: baseline ?? 0,
    sync,
  };
}
