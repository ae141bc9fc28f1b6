import { isSameValue } from '#ui/saving/formChanges.ts';
import { assistantApi } from '../api.ts';
import { useAssistantStore } from '../assistantStore.ts';
import { expectUnchanged } from '../changedElsewhere.ts';
import type { Routine } from '../records.ts';
import { routineForm, type RoutineText } from './routineForm.ts';

/**
 * Saves a routine that the user has edited, or a new one if `shown` is undefined. `shown` is the version that the user
 * has seen. Throws `ChangedElsewhere` if the service has a newer one. Whether the routine is enabled may differ.
 * @param failedInputs the inputs of earlier attempts. The service may have saved one although its response was lost.
 */
export async function saveRoutine(
  input: RoutineText,
  shown: Routine | undefined,
  failedInputs: RoutineText[],
): Promise<void> {
  const { loadRoutines, putRoutine } = useAssistantStore.getState();
  const routines = shown || failedInputs.length > 0 ? await loadRoutines(true) : [];
  const wasSentBefore = (routine: Routine) =>
    failedInputs.some((each) => isSameValue(routineForm(each), routineForm(routine)));

  const latest = routines.find(({ routine_id }) => routine_id === shown?.routine_id);
  if (shown && latest && !wasSentBefore(latest))
    expectUnchanged(routineForm(shown), routineForm(latest));

  const stored = latest ?? routines.find(wasSentBefore);
  const { enabled } = stored ?? shown ?? { enabled: true };
  putRoutine(
    stored
      ? await assistantApi.updateRoutine(stored.routine_id, { ...input, enabled })
      : await assistantApi.createRoutine({ ...input, enabled }),
  );
}
