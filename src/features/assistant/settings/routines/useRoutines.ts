/*
 * Carries out the actions of the routine list. They all pass through `run`, which marks the
 * routine as busy, does the work and picks the text for a failure. Results go into the assistant
 * store, from which the list is drawn, and a started run is also handed to `onStarted`.
 */
import { useState } from 'react';
import { useTranslation } from '#i18n/texts.ts';
import { ignoreNotFound, isNotFoundError, isQuotaError } from '#transport/failures/errors.ts';
import { useSaving } from '#ui/toast/useSaving.ts';
import { useToast } from '#ui/toast/useToast.ts';
import { assistantApi } from '../api.ts';
import { useAssistantStore } from '../assistantStore.ts';
import { deletionFailure, expectUnchanged } from '../changedElsewhere.ts';
import type { Routine, RoutineRun } from '../records.ts';
import { routineForm } from './routineForm.ts';

export const isInProgress = ({ status }: RoutineRun): boolean =>
  status === 'queued' || status === 'running';

/** Enables, disables, starts and deletes routines, one at a time. */
export function useRoutines(onStarted: (routineId: string, run: RoutineRun) => void) {
  const { t } = useTranslation();
  const show = useToast();
  const { save } = useSaving();
  const [busyId, setBusyId] = useState<string>();
  const { putRoutine, removeRoutine, loadRoutines } = useAssistantStore.getState();

  // Wraps one action on a routine. `failureText` is asked for any failure except "not found",
  // which has its own text.
  const run = (
    { routine_id }: Routine,
    work: () => Promise<void>,
    failureText: (failure: unknown) => string,
  ) =>
    save(
      async () => {
        setBusyId(routine_id);
        try {
          await work();
        } catch (failure) {
          // The routine is gone on the service, so its row must go too. The failure is thrown on
          // because `save` still has to report it.
          if (isNotFoundError(failure)) removeRoutine(routine_id);
          throw failure;
        } finally {
          // Runs after success and failure alike. Otherwise the list would stay busy after a
          // failed action.
          setBusyId(undefined);
        }
      },
      // If somebody else has deleted the routine, say so, because trying again is useless.
      (failure) => (isNotFoundError(failure) ? t('errors.api.notFound') : failureText(failure)),
    );

  return {
    busyId,
    setEnabled: (routine: Routine, enabled: boolean) =>
      run(
        routine,
        async () => {
          putRoutine(await assistantApi.setRoutineEnabled(routine.routine_id, enabled));
          const done = enabled ? 'enabledToast' : 'disabledToast';
          show(t(`assistant.settings.routines.${done}`), 'success');
        },
        () => t('assistant.settings.routines.toggleFailed'),
      ),
    runNow: (routine: Routine) =>
      run(
        routine,
        async () => {
          const begun = await assistantApi.runRoutine(routine.routine_id);
          // Called before the list is reloaded, so the history opens and polling starts without
          // waiting for that.
          onStarted(routine.routine_id, begun);
          if (isInProgress(begun)) show(t('assistant.settings.routines.runQueued'), 'info');
          // The run has already begun, so a failed reload must not be reported as "runFailed".
          await loadRoutines(true).catch(() => undefined);
        },
        (failure) =>
          t(`assistant.settings.routines.${isQuotaError(failure) ? 'quotaExceeded' : 'runFailed'}`),
      ),
    remove: (routine: Routine) =>
      run(
        routine,
        async () => {
          // Compares the confirmed version with the newest one before deleting. The form leaves
          // out `enabled`, so a switch flipped elsewhere doesn't stop the deletion.
          const latest = (await loadRoutines(true)).find(
            ({ routine_id }) => routine_id === routine.routine_id,
          );
          if (latest) expectUnchanged(routineForm(routine), routineForm(latest));
          // If the routine vanished in the meantime, the goal is reached, and this counts as
          // success.
          await assistantApi.deleteRoutine(routine.routine_id).catch(ignoreNotFound);
          removeRoutine(routine.routine_id);
          show(t('assistant.settings.routines.deleted'), 'success');
        },
        deletionFailure,
      ),
  };
}
