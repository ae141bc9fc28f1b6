import { useEffect } from 'react';
import { deviceTimeZone } from '#texts/deviceTimeZone.ts';
import { useTranslation } from '#texts/texts.ts';
import type { ProfileChatToolProposal } from '../chat/records.ts';
import { useAssistantCapabilities } from '#features/account/assistant/assistantCapabilities.ts';
import { useAssistantStore } from '../settings/assistantStore.ts';
import { describeRoutineTrigger } from '../settings/describeRoutineTrigger.ts';

/** The routine that would be switched on. */
export function RoutinePreview({ proposal }: { proposal: ProfileChatToolProposal }) {
  const { t } = useTranslation();
  const { routines: available } = useAssistantCapabilities();
  const { routine_id: id } = proposal.arguments;
  const routines = useAssistantStore((store) => store.routines);
  const loadRoutines = useAssistantStore((store) => store.loadRoutines);
  const routine = routines?.find(({ routine_id }) => routine_id === id);
  // The list was loaded before the routine was drafted, or before it was switched on.
  const outdated =
    routines !== undefined && (!routine || (proposal.status === 'executed' && !routine.enabled));
  useEffect(() => {
    if (available) loadRoutines(outdated).catch(() => undefined);
  }, [available, outdated, loadRoutines]);
  if (!routine) return null;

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
          <dd className="line-clamp-3 min-w-0 flex-1 whitespace-pre-wrap wrap-anywhere">
            {index === 0 ? <strong className="font-semibold">{value}</strong> : value}
          </dd>
        </div>
      ))}
    </dl>
  );
}
