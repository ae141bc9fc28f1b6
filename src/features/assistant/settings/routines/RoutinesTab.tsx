/*
 * Connects the list of routines with its actions, the run history and the editor. The stored list
 * comes from useStoredPart, changes go through useRoutines, and useRoutineRuns knows which row
 * shows its runs. Starting a run passes from useRoutines to `history.follow`, which opens that
 * row's history and begins polling.
 */
import { useEffect } from 'react';
import { useAssistantCapabilityStore } from '#features/account/capabilities/capabilityStore.ts';
import { useTranslation } from '#i18n/texts.ts';
import { RepeatIcon } from '#ui/icons/icons.ts';
import { useEdited } from '#ui/saving/useEdited.ts';
import { useConfirm } from '#ui/sheet/useConfirm.tsx';
import { useAssistantStore } from '../assistantStore.ts';
import { OwnList } from '../OwnList.tsx';
import type { Routine } from '../records.ts';
import { useStoredPart } from '../useStoredPart.ts';
import { RoutineEditor } from './RoutineEditor.tsx';
import { RoutineRow } from './RoutineRow.tsx';
import { useRoutineRuns } from './useRoutineRuns.ts';
import { useRoutines } from './useRoutines.ts';

/** Lists the tasks that the assistant carries out automatically. The user can create, edit and run them. */
export function RoutinesTab() {
  const { t } = useTranslation();
  const loaded = useStoredPart('routines');
  const history = useRoutineRuns();
  // The history hook has to come first, because its `follow` is the callback for a run that has
  // just started.
  const routines = useRoutines(history.follow);
  const [confirm, dialog] = useConfirm();
  // `opening` serves as the key of the editor. A new value makes React mount a fresh editor, so no
  // typed text is carried over.
  const { opening, edited, edit, close } = useEdited<{ item?: Routine }>();
  const hasSkills = useAssistantCapabilityStore(({ capabilities }) => capabilities.skills);
  // Runs again when the skills capability changes. A failed load is ignored here, so the tab stays
  // usable without the skills.
  useEffect(() => {
    const { loadSkills } = useAssistantStore.getState();
    if (hasSkills) loadSkills(true).catch(() => undefined);
  }, [hasSkills]);

  // Nothing is deleted unless the user confirms.
  async function remove(routine: Routine): Promise<void> {
    const isConfirmed = await confirm({
      title: t('assistant.settings.routines.deleteTitle'),
      description: t('assistant.settings.routines.deleteDescription', { name: routine.name }),
      confirmLabel: t('assistant.settings.routines.delete'),
      danger: true,
    });
    if (isConfirmed) await routines.remove(routine);
  }

  // While a run is being followed, `canRun` is false for every row, not just for the one that
  // runs. `runs` is undefined except in the row whose history is open.
  return (
    <OwnList
      kind="routines"
      title={t('assistant.settings.tabs.routines')}
      icon={RepeatIcon}
      loaded={loaded}
      onCreate={() => edit({})}
      renderRow={(routine) => (
        <RoutineRow
          key={routine.routine_id}
          routine={routine}
          busyId={routines.busyId}
          canRun={!history.isFollowing}
          runs={routine.routine_id === history.openId ? history.runs : undefined}
          onToggle={(enabled) => void routines.setEnabled(routine, enabled)}
          onRun={() => void routines.runNow(routine)}
          onShowRuns={() => history.toggle(routine.routine_id)}
          onEdit={() => edit({ item: routine })}
          onDelete={() => void remove(routine)}
        />
      )}
    >
      <RoutineEditor key={opening} edited={edited} onClose={close} />
      {dialog}
    </OwnList>
  );
}
