/*
 * Renders the cloud status of one project: a status line, the time of the last sync, a sync button
 * and any notes about the outcome. The stored state comes in through props, while live progress
 * and the summary come from the sync hook. Progress takes precedence over the stored state, so
 * during a sync the time and the remarks are hidden and the button shows that it is busy.
 */
import { SyncQuestionDialog } from '#features/projects/device/SyncQuestionDialog.tsx';
import type { SnapshotSyncSummary } from '#features/projects/device/syncReport.ts';
import { useSnapshotSync } from '#features/projects/device/useSnapshotSync.ts';
import { canEditProject } from '#features/projects/projectRights.ts';
import type { ProjectRecord } from '#features/projects/records.ts';
import type { SnapshotStateRecord } from '#features/projects/snapshotRecords.ts';
import { formatDateTime, formatShortDateTime } from '#i18n/dates.ts';
import { formatBytes } from '#i18n/formatBytes.ts';
import { useTranslation } from '#i18n/texts.ts';
import { Button } from '#ui/base/Button.tsx';
import { CloudIcon, CloudUploadIcon } from '#ui/icons/icons.ts';

interface CloudStatusRowProps {
  project: ProjectRecord;
  /** Undefined while the state is loading. */
  state?: SnapshotStateRecord;
  /**
   * Matters only while there is no state. Once a state is there, it is shown even if this is true.
   */
  failed: boolean;
  onSynced: () => void;
}

/** Lists the files that the last sync couldn't handle as usual. */
function SyncRemarks({ summary }: { summary: SnapshotSyncSummary }) {
  const { t } = useTranslation();
  // Each text key is paired with the paths it counts, and an empty list shows nothing. The text
  // gives the full count but the tooltip stops at 20 paths: with 35 conflicts, it says 35 and
  // lists the first 20.
  const remarks = [
    ['projects.cloud.conflicts', summary.conflicts],
    ['projects.cloud.tooLarge', summary.tooLarge],
    ['projects.cloud.failed', summary.failed],
  ] as const;
  return (
    <>
      {remarks.map(
        ([remark, paths]) =>
          paths.length > 0 && (
            <p
              key={remark}
              data-tooltip={paths.slice(0, 20).join('\n')}
              className="text-xs text-warn"
            >
              {t(remark, { count: paths.length })}
            </p>
          ),
      )}
      {summary.truncated && <p className="text-xs text-warn">{t('projects.cloud.truncated')}</p>}
    </>
  );
}

/**
 * Shows the state of the project's files in the cloud, with a button to sync them. A separate component, because it
 * renders again for every synced file.
 */
export function CloudStatusRow({ project, state, failed, onSynced }: CloudStatusRowProps) {
  const { t } = useTranslation();
  const canEdit = canEditProject(project.role);
  const sync = useSnapshotSync(project.project_id, canEdit, onSynced);
  const { progress, summary, lastSyncAt } = sync;
  // A sync time from the hook wins over the time in the loaded state, which may be older until the
  // state is loaded again.
  const syncedAt = lastSyncAt || state?.updated_at;

  // The order of the checks matters: progress first, then a missing state, then an empty one. A
  // state with a `file_count` of 0 reads as never synced, not as a summary of 0 files.
  function status(): string {
    if (progress) {
      const { phase, done, total } = progress;
      return t(`projects.cloud.phases.${phase}`, { done, total });
    }
    if (!state) return t(failed ? 'projects.cloud.loadFailed' : 'common.loading');
    if (!state.file_count) return t('projects.cloud.never');
    const size = formatBytes(state.total_bytes);
    return t('projects.cloud.summary', { count: state.file_count, size });
  }

  /** Explains why the folder can't be synced. */
  const obstacle =
    (!sync.shellReady && t('projects.cloud.updateShell')) ||
    (!canEdit && t('projects.cloud.viewerHint'));
  // An outdated shell is named before missing edit rights, so only one reason appears at a time,
  // and only if `sync.available` is set.
  return (
    <div className="flex flex-col gap-2 rounded-md bg-surface p-3 text-sm">
      <div className="flex min-h-8 flex-wrap items-center gap-x-3 gap-y-1">
        <CloudIcon size={16} className="shrink-0 text-muted" />
        <output className="min-w-0 flex-1">
          {status()}
          {syncedAt && !progress && (
            <span className="block text-xs text-muted" data-tooltip={formatDateTime(syncedAt)}>
              {t('projects.cloud.lastSync', { date: formatShortDateTime(syncedAt) })}
            </span>
          )}
        </output>
        {sync.canSync && (
          <Button
            variant="outline"
            size="sm"
            loading={progress !== undefined}
            onClick={() => void sync.sync()}
          >
            <CloudUploadIcon size={15} />
            {t(progress ? 'projects.cloud.syncing' : 'projects.cloud.sync')}
          </Button>
        )}
      </div>
      {sync.available && obstacle && <p className="text-xs text-muted">{obstacle}</p>}
      {!progress && summary && <SyncRemarks summary={summary} />}
      <SyncQuestionDialog projectId={project.project_id} />
    </div>
  );
}
