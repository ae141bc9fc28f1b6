import type { SnapshotSync } from '#features/projects/device/useSnapshotSync.ts';
import type { SnapshotStateRecord } from '#features/projects/snapshotRecords.ts';
import { formatDateTime, formatShortDateTime } from '#texts/dates.ts';
import { formatBytes } from '#texts/formatBytes.ts';
import { useTranslation } from '#texts/texts.ts';
import { Button } from '#ui/base/Button.tsx';
import { CloudIcon, CloudUploadIcon } from '#ui/icons/icons.ts';

interface CloudStatusRowProps {
  /** Absent until it is known. */
  state?: SnapshotStateRecord;
  failed: boolean;
  sync: SnapshotSync;
  canEdit: boolean;
}

/** How the copy in the cloud stands, and the button that brings the folder on this computer in line with it. */
export function CloudStatusRow({ state, failed, sync, canEdit }: CloudStatusRowProps) {
  const { t } = useTranslation();
  const { progress, summary, lastSyncAt } = sync;
  const syncedAt = lastSyncAt || state?.updated_at;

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

  const limit =
    (!sync.shellReady && t('projects.cloud.updateShell')) ||
    (!canEdit && t('projects.cloud.viewerHint'));
  const remarks = summary &&
    !progress && [
      summary.conflicts.length > 0 &&
        t('projects.cloud.conflicts', { count: summary.conflicts.length }),
      summary.tooLarge.length > 0 &&
        t('projects.cloud.tooLarge', { count: summary.tooLarge.length }),
      summary.failed.length > 0 && t('projects.cloud.failed', { count: summary.failed.length }),
      summary.truncated && t('projects.cloud.truncated'),
    ];
  return (
    <div className="flex flex-col gap-2 rounded-md bg-surface p-3 text-sm">
      <div className="flex min-h-8 flex-wrap items-center gap-x-3 gap-y-1">
        <CloudIcon size={16} className="shrink-0 text-muted" />
        <output className="min-w-0 flex-1">
          {status()}
          {syncedAt && !progress && (
            <span className="block text-xs text-muted" title={formatDateTime(syncedAt)}>
              {t('projects.cloud.lastSync', { date: formatShortDateTime(syncedAt) })}
            </span>
          )}
        </output>
        {sync.canSync && (
          <Button
            variant="secondary"
            size="sm"
            loading={progress !== undefined}
            onClick={() => void sync.sync()}
          >
            <CloudUploadIcon size={15} />
            {t(progress ? 'projects.cloud.syncing' : 'projects.cloud.sync')}
          </Button>
        )}
      </div>
      {sync.available && limit && <p className="text-xs text-muted">{limit}</p>}
      {remarks &&
        remarks.filter(Boolean).map((remark) => (
          <p key={String(remark)} className="text-xs text-warn">
            {remark}
          </p>
        ))}
    </div>
  );
}
