/*
 * Shows the latest recordings in the sidebar, grouped by day, with a delete action in the rows.
 * One hook supplies the groups, titles and selection, another the deletion, and RecentRecordings
 * passes both down to Days. Without groups, NothingToShow decides between a failure, a skeleton
 * and a note that the list is empty.
 */
import { useRef } from 'react';
import { useMomentStore } from '#features/moments/momentStore.ts';
import { useDayTitle } from '#features/moments/timeline/useDayTitle.ts';
import { isoDayKey } from '#i18n/isoDayKey.ts';
import { useTranslation } from '#i18n/texts.ts';
import { momentDisplayTitle } from '#models/moments/momentTitle.ts';
import { useFocusBesideRemoved } from '#ui/list/useFocusBesideRemoved.ts';
import { LoadFailedView } from '#ui/status/LoadFailedView.tsx';
import { SidebarSkeleton } from '../SidebarSkeleton.tsx';
import { RecordingHistoryRow } from './RecordingHistoryRow.tsx';
import { useRecentRecordings } from './useRecentRecordings.ts';
import { useRecordingDelete } from './useRecordingDelete.ts';

const emptyLook = 'flex min-h-8 items-center px-2 text-muted';

type Recent = ReturnType<typeof useRecentRecordings>;

function NothingToShow({ isRequested }: Pick<Recent, 'isRequested'>) {
  const { t } = useTranslation();
  const { loading, error } = useMomentStore(({ listing }) => listing);
  const load = useMomentStore(({ loadMoments }) => loadMoments);
  // An error goes first, so that the retry is offered rather than a skeleton or the empty note.
  if (error !== undefined) return <LoadFailedView variant="inline" cause={error} onRetry={load} />;
  // Before the first request, an empty list says nothing about the user's recordings, so the
  // skeleton stands in for the empty note.
  if (loading || !isRequested) return <SidebarSkeleton />;
  return <p className={emptyLook}>{t('ui2.shell.workspace.emptyHistory')}</p>;
}

interface DaysProps extends Recent {
  deletion: ReturnType<typeof useRecordingDelete>;
}

function Days({ groups, titles, selected, deletion }: DaysProps) {
  // One deletion state serves the whole list: busy reaches all rows, while the other two ids each
  // mark the row they match.
  const { remove, busy, protectedId, deletingId } = deletion;
  const dayTitle = useDayTitle();
  return (
    <>
      {groups.map(({ key, date, moments }) => (
        <section key={key} className="not-last:mb-2">
          <h3 className="px-2 py-0.5 text-xs text-faint">
            <time dateTime={isoDayKey(date)}>{dayTitle(date)}</time>
          </h3>
          <ul className="flex flex-col gap-px">
            {moments.map((moment) => {
              const { id, occurred_at, created_at } = moment;
              // Falls back to the creation time if the recording has no time of its own. The same
              // title goes to remove, so that the deletion works with the name the user sees.
              const title = momentDisplayTitle(id, moment.title, titles, occurred_at ?? created_at);
              return (
                <RecordingHistoryRow
                  key={id}
                  moment={moment}
                  title={title}
                  selected={id === selected}
                  recordingProtected={id === protectedId}
                  busy={busy}
                  deleting={id === deletingId}
                  onDelete={() => remove(moment, title)}
                />
              );
            })}
          </ul>
        </section>
      ))}
    </>
  );
}

export function RecentRecordings() {
  const { t } = useTranslation();
  const recent = useRecentRecordings();
  // Held above the rows, so that the dialog and its state don't vanish when a row or the last
  // group is removed.
  const deletion = useRecordingDelete();
  const section = useRef<HTMLElement>(null);
  // The section is rendered with or without recordings, so the ref stays attached while rows come
  // and go.
  useFocusBesideRemoved(section);
  return (
    <section ref={section} className="flex flex-col">
      <h2 className="flex h-8 items-center px-2 text-xs font-medium text-muted pointer-coarse:h-11">
        {t('ui2.shellPages.home.recentTitle')}
      </h2>
      {recent.groups.length === 0 ? (
        <NothingToShow isRequested={recent.isRequested} />
      ) : (
        <Days {...recent} deletion={deletion} />
      )}
      {deletion.dialog}
    </section>
  );
}
