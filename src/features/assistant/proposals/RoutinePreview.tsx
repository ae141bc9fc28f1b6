/*
 * Looks up the routine by the id in the proposal's arguments and shows its name, trigger and
 * instructions. The routine comes from the shared assistant store, which an effect fills if the
 * account has routines. Until the routine is found, nothing is rendered.
 */
import { useEffect } from 'react';
import { useAssistantCapabilities } from '#features/account/capabilities/assistantCapabilities.ts';
import { deviceTimeZone } from '#i18n/deviceTimeZone.ts';
import { useTranslation } from '#i18n/texts.ts';
import type { ProfileChatToolProposal } from '../chat/records.ts';
import { useAssistantStore } from '../settings/assistantStore.ts';
import { describeRoutineTrigger } from '../settings/describeRoutineTrigger.ts';

/** Shows the routine that the proposal would enable. */
export function RoutinePreview({ proposal }: { proposal: ProfileChatToolProposal }) {
  const { t } = useTranslation();
  const { routines: available } = useAssistantCapabilities();
  const { routine_id: id } = proposal.arguments;
  const routines = useAssistantStore((store) => store.routines);
  const loadRoutines = useAssistantStore((store) => store.loadRoutines);
  const routine = routines?.find(({ routine_id }) => routine_id === id);
  // Whether the list is older than the routine or its current state.
  const outdated =
    routines !== undefined && (!routine || (proposal.status === 'executed' && !routine.enabled));
  // On the first run the list is undefined, so outdated is false. If the loaded list lacks the
  // routine, outdated turns true and the effect runs once more with true. A list that still lacks
  // it leaves the flag unchanged, so this doesn't loop. A failed load is ignored, and the preview
  // keeps what the store has.
  useEffect(() => {
    if (available) loadRoutines(outdated).catch(() => undefined);
  }, [available, outdated, loadRoutines]);
  if (!routine) return null;

  // The labels also serve as React keys, so they must differ. The name has to stay first because
  // index 0 is shown in bold.
  const lines = [
    [t('assistant.settings.routines.form.name'), routine.name],
    [
      t('assistant.settings.routines.form.trigger'),
      describeRoutineTrigger(routine.trigger, t, deviceTimeZone()),
    ],
    [t('assistant.settings.routines.form.instructions'), routine.instructions],
  ];
  return (
    <dl className="flex flex-col gap-2">
      {lines.map(([label, value], index) => (
        <div key={label} className="items-baseline gap-x-4 sm:flex">
          <dt className="w-28 shrink-0 text-xs text-muted">{label}</dt>
          <dd className="min-w-0 flex-1 whitespace-pre-wrap wrap-anywhere">
            {index === 0 ? <strong className="font-semibold">{value}</strong> : value}
          </dd>
        </div>
      ))}
    </dl>
  );
}
