import { useEffect, useMemo, useState } from 'react';
import { useRecorderStore } from '#features/recorderState/recorderStore.ts';
import { useTranslation } from '#i18n/texts.ts';
import { sessionGuard } from '#transport/session/generation.ts';
import { useConfirm } from '#ui/sheet/useConfirm.tsx';
import { useToast } from '#ui/toast/useToast.ts';
import type { Moment } from '#models/moments/moment.ts';
import { deletionHint } from './deletionHint.ts';
import { type DeletionResult, useDeletionRun } from './deletionRun.ts';
import { recordingMomentId } from '#features/recorderState/recordingMomentId.ts';

interface SelectionOptions {
  /** The moments that the list shows. */
  moments: readonly Moment[];
  onDelete: (momentId: number) => Promise<unknown>;
  /** Identifies the content of the list. When the key changes, the selection is cleared. */
  scopeKey?: string;
}

interface Selected {
  active: boolean;
  /** The selected moments, in the order in which the user has selected them. */
  selectedIds: ReadonlySet<number>;
}

const nothingSelected: Selected = { active: false, selectedIds: new Set() };

export type TimelineSelection = ReturnType<typeof useTimelineSelection>;

/** Lets the user select and delete several moments. A moment that is being recorded can't be selected. */
export function useTimelineSelection({ moments, onDelete, scopeKey = '' }: SelectionOptions) {
  const { t } = useTranslation();
  const show = useToast();
  const protectedId = useRecorderStore(recordingMomentId);
  const { run, deleteMoments, stop } = useDeletionRun();
  const [confirm, dialog, cancelQuestion] = useConfirm();
  const [isAsking, setIsAsking] = useState(false);
  const [state, setState] = useState({ ...nothingSelected, scopeKey });
  const change = (step: Partial<Selected>) => setState((current) => ({ ...current, ...step }));

  const availableIds = useMemo(
    () => new Set(moments.map(({ id }) => id).filter((id) => id !== protectedId)),
    [moments, protectedId],
  );
  const isAvailable = (id: number) => availableIds.has(id);
  if (state.scopeKey !== scopeKey)
    setState({ ...state, scopeKey, selectedIds: nothingSelected.selectedIds });
  else if (![...state.selectedIds].every(isAvailable))
    change({ selectedIds: new Set([...state.selectedIds].filter(isAvailable)) });
  useEffect(() => cancelQuestion, [scopeKey, cancelQuestion]);

  const selectedIds = run?.momentIds ?? state.selectedIds;
  const allSelected = availableIds.size > 0 && selectedIds.size === availableIds.size;
  /** The selection can't change while moments are being deleted or the confirmation is open. */
  const busy = isAsking || run !== undefined;
  const unlessBusy = (step: () => Partial<Selected>) => () => {
    if (!busy) change(step());
  };

  function report({ deleted, failed, skipped }: DeletionResult) {
    if (failed > 0) show(t('timelineSelection.partial', { deleted, failed }), 'error');
    else if (deleted > 0) show(t('timelineSelection.deleted', { count: deleted }), 'success');
    if (skipped > 0) show(t('timelineSelection.recordingProtected'), 'info');
  }

  async function remove() {
    if (busy || selectedIds.size === 0) return;
    const ids = [...selectedIds];
    const isSameSession = sessionGuard();
    setIsAsking(true);
    const confirmed = await confirm({
      title: t('timelineSelection.confirmTitle', { count: ids.length }),
      description: deletionHint(moments.filter(({ id }) => selectedIds.has(id))),
      confirmLabel: t('timelineSelection.deleteCount', { count: ids.length }),
      danger: true,
    });
    setIsAsking(false);
    if (!confirmed || !isSameSession()) return;
    const result = await deleteMoments(ids, onDelete);
    if (isSameSession()) report(result);
  }

  return {
    active: state.active || run !== undefined,
    selectedIds,
    allSelected,
    availableCount: availableIds.size,
    protectedId,
    progress: run?.progress,
    busy,
    start: unlessBusy(() => ({ active: true })),
    cancel: unlessBusy(() => nothingSelected),
    toggle(momentId: number): void {
      if (busy || !isAvailable(momentId)) return;
      const ids = new Set(selectedIds);
      if (!ids.delete(momentId)) ids.add(momentId);
      change({ selectedIds: ids });
    },
    toggleAll: unlessBusy(() => ({ selectedIds: allSelected ? new Set() : availableIds })),
    remove: () => void remove(),
    stop,
    dialog,
  };
}
