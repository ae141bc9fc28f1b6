import { useEffect, useMemo, useState } from 'react';
import { useRecorderStore } from '#features/recorderState/recorderStore.ts';
import { recordingMomentId } from '#features/recorderState/recordingMomentId.ts';
import { useTranslation } from '#i18n/texts.ts';
import type { Moment } from '#models/moments/moment.ts';
import { useConfirm } from '#ui/sheet/useConfirm.tsx';
import { useToast } from '#ui/toast/useToast.ts';
import { deletionHint } from './deletionHint.ts';
import { type DeletionResult, useDeletionRun } from './deletionRun.ts';

interface SelectionOptions {
  /** The moments that the list shows. */
  moments: readonly Moment[];
  onDelete: (momentId: number) => Promise<unknown>;
  /** Identifies the content of the list. When the key changes, the selection is cleared. */
  scopeKey?: string;
}

type MomentIds = ReadonlySet<number>;

const noIds: MomentIds = new Set();

/**
 * Returns the selected moments in the order in which the user has selected them, and a function that changes them. The
 * selection loses moments that are no longer available, and is cleared when `scopeKey` changes.
 */
function useSelectedIds(availableIds: MomentIds, scopeKey: string) {
  const [selection, setSelection] = useState({ scopeKey, ids: noIds });
  const select = (ids: MomentIds) => setSelection({ scopeKey, ids });
  const selected = selection.scopeKey === scopeKey ? selection.ids : noIds;
  const available = new Set([...selected].filter((id) => availableIds.has(id)));
  const isUnchanged = selected === selection.ids && available.size === selected.size;
  if (isUnchanged) return [selected, select] as const;
  select(available);
  return [available, select] as const;
}

export type TimelineSelection = ReturnType<typeof useTimelineSelection>;

/** Lets the user select and delete several moments. A moment that is being recorded can't be selected. */
export function useTimelineSelection({ moments, onDelete, scopeKey = '' }: SelectionOptions) {
  const { t } = useTranslation();
  const show = useToast();
  const protectedId = useRecorderStore(recordingMomentId);
  const { run, deleteMoments, stop } = useDeletionRun();
  const [confirm, dialog, cancelQuestion] = useConfirm();
  const [isAsking, setIsAsking] = useState(false);
  const [isActive, setIsActive] = useState(false);

  const availableIds = useMemo(
    () => new Set(moments.map(({ id }) => id).filter((id) => id !== protectedId)),
    [moments, protectedId],
  );
  const [chosenIds, select] = useSelectedIds(availableIds, scopeKey);
  useEffect(() => cancelQuestion, [scopeKey, cancelQuestion]);

  // While moments are being deleted, show these as selected, also after the user has left the page and come back.
  const selectedIds = run?.momentIds ?? chosenIds;
  const allSelected = availableIds.size > 0 && selectedIds.size === availableIds.size;
  /** The selection can't change while moments are being deleted or the confirmation is open. */
  const busy = isAsking || run !== undefined;
  const unlessBusy = (change: () => void) => () => {
    if (!busy) change();
  };

  function report({ deleted, failed, skipped }: DeletionResult) {
    if (failed > 0) show(t('timelineSelection.partial', { deleted, failed }), 'error');
    else if (deleted > 0) show(t('timelineSelection.deleted', { count: deleted }), 'success');
    if (skipped > 0) show(t('timelineSelection.recordingProtected'), 'info');
  }

  async function remove() {
    if (busy || selectedIds.size === 0) return;
    const ids = [...selectedIds];
    setIsAsking(true);
    const confirmed = await confirm({
      title: t('timelineSelection.confirmTitle', { count: ids.length }),
      description: deletionHint(moments.filter(({ id }) => selectedIds.has(id))),
      confirmLabel: t('timelineSelection.deleteCount', { count: ids.length }),
      danger: true,
    });
    setIsAsking(false);
    if (!confirmed) return;
    report(await deleteMoments(ids, onDelete));
  }

  return {
    active: isActive || run !== undefined,
    selectedIds,
    allSelected,
    availableCount: availableIds.size,
    protectedId,
    progress: run?.progress,
    busy,
    start: unlessBusy(() => setIsActive(true)),
    cancel: unlessBusy(() => {
      setIsActive(false);
      select(noIds);
    }),
    toggle(momentId: number): void {
      if (busy || !availableIds.has(momentId)) return;
      const ids = new Set(selectedIds);
      if (!ids.delete(momentId)) ids.add(momentId);
      select(ids);
    },
    toggleAll: unlessBusy(() => select(allSelected ? noIds : availableIds)),
    remove: () => void remove(),
    stop,
    dialog,
  };
}
