import { useProjectNames } from '#features/projects/useProjectNames.ts';
import { useWorkspaceMeetingStore } from '#features/projects/workspaceMeetingStore.ts';
import { cn } from '#ui/base/cn.ts';
import { EmptyState } from '#ui/common/EmptyState.tsx';
import { formatClock } from '#i18n/formatClock.ts';
import { useTranslation } from '#i18n/texts.ts';
import { AudioLinesIcon } from '#ui/icons/icons.ts';
import { WindowedList } from '#ui/list/WindowedList.tsx';
import type { ReviewItemOf } from '../layout/reviewItems.ts';
import { OpenMomentLink } from './OpenMomentLink.tsx';
import { ReviewHeader } from './ReviewHeader.tsx';

/** What is being said in a recording of this device. */
export function LiveRecordingReview({ item }: { item: ReviewItemOf<'liveRecording'> }) {
  const { t } = useTranslation();
  const nameOf = useProjectNames();
  const recording = useWorkspaceMeetingStore(({ recordings }) => recordings[item.recordingKey]);
  const { phase, project, momentId, segments = [], partial } = recording ?? {};
  const lines = partial ? [...segments, partial] : segments;
  return (
    <div className="h-full overflow-y-auto">
      <ReviewHeader title={item.title}>
        {phase && <span>{t(`ui2.shell.meeting.${phase}`)}</span>}
        {project && <span>{nameOf(project)}</span>}
        {phase === 'ended' && momentId !== undefined && <OpenMomentLink id={momentId} />}
      </ReviewHeader>
      {lines.length === 0 ? (
        <EmptyState compact icon={AudioLinesIcon} title={t('ui2.shell.meeting.notReady')} />
      ) : (
        <div className="px-5 pb-5">
          <WindowedList
            items={lines}
            itemKey={({ id }) => id}
            renderItem={(line) => (
              <div className={cn('flex gap-3 py-1.5', line === partial && 'text-muted')}>
                <span className="w-10 shrink-0 pt-0.5 text-xs text-faint tabular-nums">
                  {formatClock((line.start_ms ?? 0) / 1000)}
                </span>
                <p className="min-w-0 wrap-anywhere">
                  {line.speaker && <b className="mr-2 font-medium">{line.speaker}</b>}
                  {line.text}
                </p>
              </div>
            )}
          />
        </div>
      )}
    </div>
  );
}
