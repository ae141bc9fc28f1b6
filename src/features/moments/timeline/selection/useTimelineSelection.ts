import { useEffect, useMemo, useRef, useState } from 'react';
import { useAuthStore } from '#features/account/session/authStore.ts';
import { useRecorderStore } from '#features/recorderState/recorderStore.ts';
import { useTranslation } from '#i18n/texts.ts';
import { sessionGuard } from '#transport/session/generation.ts';
import { useConfirm } from '#ui/sheet/useConfirm.tsx';
import { useToast } from '#ui/toast/useToast.ts';
import type { Moment } from '#models/moments/moment.ts';
import { deleteOneByOne, type DeletionResult } from './deleteOneByOne.ts';
import { deletionHint } from './deletionHint.ts';
import { recordingMomentId } from '../recordingMomentId.ts';

interface SelectionOptions {
  /** Those that the list shows. */
  moments: readonly Moment[];
  onDelete: (momentId: number) => Promise<unknown>;
  onDeleted?: (momentId: number) => void;
  /** Names what the list shows. With another one, nothing is selected any more. */
  scopeKey?: string;
}

interface Selected {
  active: boolean;
  /** In the order in which they were chosen. */
  selectedIds: ReadonlySet<number>;
  phase: 'idle' | 'confirming' | 'deleting';
  progress: { done: number; total: number };
}

const nothingSelected: Selected = {
  active: false,
  selectedIds: new Set(),
  phase: 'idle',
  progress: { done: 0, total: 0 },
};

export type TimelineSelection = ReturnType<typeof useTimelineSelection>;

/** Lets the user choose several moments and delete them at once. The one that is being recorded stays. */
export function useTimelineSelection({
  moments,
  onDelete,
  onDeleted,
  scopeKey = '',
}: SelectionOptions) {
  const { t } = useTranslation();
  const show = useToast();
  const userId = useAuthStore(({ user }) => user?.id);
  const protectedId = useRecorderStore(recordingMomentId);
  const [confirm, dialog, cancelQuestion] = useConfirm();
  const [state, setState] = useState({ ...nothingSelected, userId, scopeKey });
  const change = (step: Partial<Selected>) => setState((current) => ({ ...current, ...step }));
  /** The deletion under way, which nothing else may interfere with. */
  const run = useRef<{ stopped: boolean }>(undefined);

  const availableIds = useMemo(
    () => new Set(moments.map(({ id }) => id).filter((id) => id !== protectedId)),
    [moments, protectedId],
  );
  const isAvailable = (id: number) => availableIds.has(id);
  const { active, selectedIds, phase, progress } = state;
  if (state.userId !== userId) setState({ ...nothingSelected, userId, scopeKey });
  else if (state.scopeKey !== scopeKey)
    setState({ ...state, scopeKey, selectedIds: nothingSelected.selectedIds });
  else if (![...selectedIds].every(isAvailable))
    change({ selectedIds: new Set([...selectedIds].filter(isAvailable)) });

  useEffect(
    () => () => {
      cancelQuestion();
      if (run.current) run.current.stopped = true;
    },
    [scopeKey, cancelQuestion],
  );
  useEffect(
    () => () => {
      cancelQuestion();
      run.current = undefined;
    },
    [userId, cancelQuestion],
  );

  function report({ deleted, failed, skipped }: DeletionResult) {
    if (failed > 0) show(t('timelineSelection.partial', { deleted, failed }), 'error');
    else if (deleted > 0) show(t('timelineSelection.deleted', { count: deleted }), 'success');
    if (skipped > 0) show(t('timelineSelection.recordingProtected'), 'info');
  }

  const choose = (momentId: number, chosen: (before: boolean) => boolean) =>
    setState((current) => {
      const ids = new Set(current.selectedIds);
      if (chosen(ids.delete(momentId))) ids.add(momentId);
      return { ...current, selectedIds: ids };
    });

  async function remove() {
    if (run.current || selectedIds.size === 0) return;
    const ids = [...selectedIds];
    const mine = { stopped: false };
    run.current = mine;
    const isSameSession = sessionGuard();
    const isWanted = () => run.current === mine && isSameSession();
    change({ phase: 'confirming' });
    const confirmed = await confirm({
      title: t('timelineSelection.confirmTitle', { count: ids.length }),
      description: deletionHint(ids),
      confirmLabel: t('timelineSelection.deleteCount', { count: ids.length }),
      danger: true,
    });
    if (confirmed && isWanted() && !mine.stopped) {
      const total = ids.length;
      change({ phase: 'deleting', progress: { done: 0, total } });
      const result = await deleteOneByOne(ids, {
        onDelete,
        onDeleted(id) {
          choose(id, () => false);
          onDeleted?.(id);
        },
        onProgress: (done) => change({ progress: { done, total } }),
        isStopped: () => mine.stopped,
        isWanted,
      });
      if (isWanted()) report(result);
    }
    if (!isWanted()) return;
    run.current = undefined;
    change({ phase: 'idle' });
  }

  /** What the user chooses while a deletion runs is not taken. */
  const unlessBusy = (step: () => Partial<Selected>) => () => {
    if (!run.current) change(step());
  };
  const allSelected = availableIds.size > 0 && selectedIds.size === availableIds.size;
  return {
    active,
    selectedIds,
    allSelected,
    availableCount: availableIds.size,
    protectedId,
    progress,
    busy: phase !== 'idle',
    deleting: phase === 'deleting',
    start: unlessBusy(() => ({ active: true })),
    cancel: unlessBusy(() => nothingSelected),
    toggle(momentId: number): void {
      if (!run.current && isAvailable(momentId)) choose(momentId, (before) => !before);
    },
    toggleAll: unlessBusy(() => ({ selectedIds: allSelected ? new Set() : availableIds })),
    remove: () => void remove(),
    stop(): void {
      if (run.current) run.current.stopped = true;
    },
    dialog,
  };
}
