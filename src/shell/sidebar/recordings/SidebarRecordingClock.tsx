/*
 * Shows the recorder's elapsed time beside a dot, which has the danger colour in the recording
 * phase and is faint in every other phase.
 */
import { useRecorderStore } from '#features/recorderState/recorderStore.ts';
import { formatClock } from '#i18n/formatClock.ts';
import { useTranslation } from '#i18n/texts.ts';
import { cn } from '#ui/base/cn.ts';

/** Shows how long the recording has been running. */
export function SidebarRecordingClock() {
  const { t } = useTranslation();
  // Selects the formatted text instead of the raw number, so two elapsed values that read the same
  // select an equal string.
  const elapsed = useRecorderStore((recorder) => formatClock(recorder.elapsed, { hours: false }));
  const isRunning = useRecorderStore(({ phase }) => phase === 'recording');
  return (
    <span
      role="timer"
      aria-label={`${t('ui2.shell.sidebar.recording')} ${elapsed}`}
      className="flex shrink-0 items-center gap-1.5 text-xs text-muted tabular-nums"
    >
      <span className={cn('size-1.5 rounded-full', isRunning ? 'bg-danger' : 'bg-faint')} />
      {elapsed}
    </span>
  );
}
