/*
 * Draws the upload queue as a button with a badge, a menu with one row per entry, and a dialog
 * that confirms a deletion. The figures and entries come in as props; the component itself keeps
 * only whether the menu is open, which entry is to be deleted, and the last total it has seen.
 * Choosing "delete" in a row closes the menu and opens the dialog, and the entry is removed only
 * after the user confirms.
 */
import { useState } from 'react';
import { useTranslation } from '#i18n/texts.ts';
import { Button } from '#ui/base/Button.tsx';
import { cn } from '#ui/base/cn.ts';
import { Popover } from '#ui/base/Popover.tsx';
import { EmptyState } from '#ui/common/EmptyState.tsx';
import { GlassIconButton } from '#ui/common/GlassIconButton.tsx';
import { CloudUploadIcon } from '#ui/icons/icons.ts';
import { ConfirmDialog } from '#ui/sheet/ConfirmDialog.tsx';
import { ProgressBar } from '#ui/status/ProgressBar.tsx';
import { useSaving } from '#ui/toast/useSaving.ts';
import { RecordingUploadQueueRow } from './RecordingUploadQueueRow.tsx';
import type { QueueEntry, UploadQueue } from './useUploadQueue.ts';

/**
 * Shows a button with the number of recordings that aren't uploaded yet. Its menu lets the user upload, download or
 * delete them.
 */
export function UploadQueueMenu({
  entries,
  total,
  failures,
  active,
  percent,
  canRetry,
  retryAll,
}: UploadQueue) {
  const { t } = useTranslation();
  const [open, setOpen] = useState(false);
  // The dialog is open only while this entry is still in the list. If the recording leaves the
  // queue in the meantime, for example because its upload has finished, the dialog closes without
  // an answer.
  const [deleted, setDeleted] = useState<QueueEntry>();
  const { save } = useSaving();
  const [shownTotal, setShownTotal] = useState(total);
  // Setting state during render makes React render again at once, before the children. The
  // comparison stops this after one extra pass, because shownTotal then equals total.
  if (shownTotal !== total) {
    setShownTotal(total);
    // Runs only when the total changes. Going from 1 to 0 closes the menu, but the user can still
    // open the empty menu afterwards, and it stays open.
    if (total === 0) setOpen(false);
  }

  function summary(): string {
    // Without a percentage, the text falls back to the plain count, even if uploads are active.
    if (percent !== undefined) return t('timeline.queue.countProgress', { n: active, percent });
    return total > 0 ? t('timeline.queue.count', { n: total }) : t('timeline.queue.empty');
  }
  function tone(): string {
    // A failure outranks the other tones, so the button stays in the danger tone whether or not
    // the menu is open.
    if (failures > 0) return 'danger';
    return open || total > 0 ? 'selected' : 'idle';
  }
  async function deleteRecording(entry: QueueEntry) {
    // If save() gives a falsy result, the entry stays chosen, so the dialog remains open and the
    // user can try again or cancel.
    if (await save(entry.remove)) setDeleted(undefined);
  }

  return (
    <>
      <Popover.Root open={open} onOpenChange={setOpen}>
        <Popover.Trigger asChild>
          <GlassIconButton
            tone={tone()}
            tooltip={t('timeline.queue.trigger')}
            aria-label={
              total > 0
                ? t('timeline.queue.triggerWithCount', { n: total })
                : t('timeline.queue.triggerEmpty')
            }
            className="vl-reach relative size-9 rounded-md"
          >
            <CloudUploadIcon size={17} />
            {total > 0 && (
              <span
                className={cn(
                  'absolute -top-1.5 -right-1.5 min-w-4 rounded-full px-1 text-center text-[0.625rem] leading-4 font-semibold tabular-nums',
                  failures > 0 ? 'bg-danger-fill text-white' : 'bg-accent text-accent-foreground',
                )}
              >
                {total}
              </span>
            )}
          </GlassIconButton>
        </Popover.Trigger>
        <Popover.Content
          align="end"
          aria-label={t('timeline.queue.heading')}
          className="flex w-88 flex-col gap-3"
        >
          <header className="grid gap-2">
            <div className="flex min-h-8 items-center gap-2">
              <h2 className="min-w-0 flex-1 text-base font-semibold">
                {t('timeline.queue.heading')}
              </h2>
              {total > 0 && (
                <Button
                  variant="ghost"
                  size="sm"
                  className="-mr-3"
                  disabled={!canRetry}
                  onClick={retryAll}
                >
                  {t('timeline.queue.retryAll')}
                </Button>
              )}
            </div>
            <p className="text-xs text-muted">{summary()}</p>
            {active > 0 && (
              <ProgressBar label={t('timeline.queue.totalProgress')} percent={percent} />
            )}
          </header>
          {total > 0 ? (
            <ul
              aria-live="polite"
              className="max-h-80 min-h-0 divide-y divide-line overflow-y-auto"
            >
              {entries.map((entry) => (
                <RecordingUploadQueueRow
                  key={entry.id}
                  {...entry.row}
                  onDelete={() => {
                    // The dialog is rendered outside the popover, so it doesn't vanish with the
                    // menu. React applies both updates in the same render.
                    setOpen(false);
                    setDeleted(entry);
                  }}
                />
              ))}
            </ul>
          ) : (
            <EmptyState compact icon={CloudUploadIcon} title={t('timeline.queue.emptyHint')} />
          )}
        </Popover.Content>
      </Popover.Root>
      <ConfirmDialog
        danger
        open={entries.some(({ id }) => id === deleted?.id)}
        title={t('timeline.queue.deleteTitle')}
        description={t('timeline.queue.deleteDesc', { name: deleted?.row.filename ?? '' })}
        confirmLabel={t('common.delete')}
        onConfirm={() => deleteRecording(deleted!)}
        onCancel={() => setDeleted(undefined)}
      />
    </>
  );
}
