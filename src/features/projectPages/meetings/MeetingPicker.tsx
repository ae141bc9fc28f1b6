/*
 * Lets the user search their moments and tick those to add to a project. The outer component owns
 * the sheet, and the inner one holds the search text and the choice. Rows come from the moment
 * store through the mention search, while `listed` marks those that already belong to the project.
 * Nothing is linked here: confirming passes the chosen ids to `onLink`, and the parent reports
 * progress through `linking`.
 */
import { useEffect, useState } from 'react';
import { useMomentMentions } from '#features/moments/mentions/useMomentMentions.ts';
import { useMomentStore } from '#features/moments/momentStore.ts';
import { MomentRow } from '#features/moments/timeline/row/MomentRow.tsx';
import { projectLimits } from '#features/projects/projectLimits.ts';
import type { ProjectMomentRecord } from '#features/projects/records.ts';
import { formatDate, formatShortDate } from '#i18n/dates.ts';
import { useTranslation } from '#i18n/texts.ts';
import { momentDisplayTitle } from '#models/moments/momentTitle.ts';
import { Spinner } from '#ui/base/Spinner.tsx';
import { SearchField } from '#ui/form/SearchField.tsx';
import { FloatingSheet } from '#ui/sheet/FloatingSheet.tsx';
import { SheetActions } from '#ui/sheet/SheetActions.tsx';
import { ErrorNotice } from '#ui/status/ErrorNotice.tsx';

interface MeetingPickerProps {
  open: boolean;
  /** The moments of the project that the page has loaded so far. */
  listed: readonly ProjectMomentRecord[];
  /**
   * True while the parent adds the moments. Until it ends, the sheet ignores attempts to close it,
   * the checkboxes are disabled and the actions are busy.
   */
  linking: boolean;
  /**
   * Receives the ids in the order in which they were chosen. The submit button is disabled while
   * the choice is empty.
   */
  onLink: (momentIds: number[]) => void;
  onClose: () => void;
}

/** Lets the user choose moments to add to a project. */
export function MeetingPicker({ open, ...choice }: MeetingPickerProps) {
  const { t } = useTranslation();
  return (
    <FloatingSheet
      open={open}
      title={t('projects.meetings.link')}
      width="min(34rem, 100%)"
      onClose={() => !choice.linking && choice.onClose()}
    >
      {open && <MeetingChoice {...choice} />}
    </FloatingSheet>
  );
}

/**
 * Mounted only while the sheet is open, so each opening starts with an empty search and no chosen
 * moments.
 */
function MeetingChoice({ listed, linking, onLink, onClose }: Omit<MeetingPickerProps, 'open'>) {
  const { t } = useTranslation();
  const moments = useMomentStore((store) => store.moments);
  const titles = useMomentStore((store) => store.timelineAiTitles);
  const [query, setQuery] = useState('');
  // Kept apart from the search results. A moment stays chosen, and counts in the submit button,
  // even when a new search hides its row.
  const [chosen, setChosen] = useState<number[]>([]);
  // Trimmed so that spaces around the text don't affect the search: ` plan ` looks for `plan`.
  const { matches, loading, failed, retry } = useMomentMentions(moments, query.trim());
  // A set, because each row below looks up its id in it.
  const linkedIds = new Set(listed.map(({ moment_id }) => moment_id));
  // Requests the moments once when the sheet's content mounts, since the user may come here before
  // the store has any.
  useEffect(() => void useMomentStore.getState().loadMoments(), []);

  // Removes a chosen id or appends a new one. With `[4, 7]`, toggling 4 gives `[7]`, and toggling
  // 9 gives `[4, 7, 9]`. A new array is made each time, because React wouldn't render again for
  // the same one.
  const toggle = (id: number) =>
    setChosen(chosen.includes(id) ? chosen.filter((each) => each !== id) : [...chosen, id]);
  // At the limit, the checkboxes of unchosen rows are disabled. Those of chosen rows stay enabled,
  // so the user can still swap one moment for another.
  const isFull = chosen.length >= projectLimits.linkBatch;
  return (
    <div className="grid gap-4">
      <div className="grid gap-2">
        <SearchField
          data-autofocus=""
          label={t('projects.meetings.pickerSearch')}
          value={query}
          onChange={({ target }) => setQuery(target.value)}
        />
        <p className="text-xs text-muted">{t('projects.meetings.pickerHint')}</p>
      </div>
      <div className="-mx-2 h-[min(22rem,50dvh)] overflow-y-auto">
        {matches.length > 0 && (
          <ul>
            {matches.map((moment) => {
              const { id, occurred_at, created_at } = moment;
              // Falls back to the time of creation if the moment has no time of its own. The
              // title, the label and the tooltip all use this one date.
              const date = occurred_at ?? created_at;
              const isLinked = linkedIds.has(id);
              // Being linked ticks a row without putting its id into `chosen`, which is meant for
              // new additions.
              const checked = isLinked || chosen.includes(id);
              return (
                <MomentRow
                  key={id}
                  moment={moment}
                  title={
                    momentDisplayTitle(id, moment.title, titles, date) ||
                    t('projects.meetings.untitled')
                  }
                  meta={
                    <span className="flex-none text-xs text-faint" data-tooltip={formatDate(date)}>
                      {isLinked ? t('projects.meetings.pickerAlready') : formatShortDate(date)}
                    </span>
                  }
                  onOpen={() => toggle(id)}
                  selection={{
                    checked,
                    disabled: isLinked || linking || (isFull && !checked),
                    onToggle: () => toggle(id),
                  }}
                />
              );
            })}
          </ul>
        )}
        {failed && <ErrorNotice message={t('common.loadFailed')} onRetry={retry} />}
        {matches.length === 0 && !failed && (
          <div className="grid h-full place-content-center text-sm text-muted">
            {loading ? <Spinner /> : t('projects.meetings.pickerEmpty')}
          </div>
        )}
      </div>
      <SheetActions
        busy={linking}
        disabled={chosen.length === 0}
        onCancel={onClose}
        onConfirm={() => onLink(chosen)}
      >
        {t('projects.meetings.pickerSubmit', { count: chosen.length })}
      </SheetActions>
    </div>
  );
}
