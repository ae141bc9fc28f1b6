import { useEffect, useState } from 'react';
import { useAssistantCapabilityStore } from '#features/account/assistant/capabilityStore.ts';
import { useTranslation } from '#texts/texts.ts';
import { Button } from '#ui/base/Button.tsx';
import { EmptyState } from '#ui/common/EmptyState.tsx';
import { PlusIcon, RepeatIcon } from '#ui/icons/icons.ts';
import { PageSection } from '#ui/page/PageSection.tsx';
import { useConfirm } from '#ui/sheet/useConfirm.tsx';
import { LoadedView } from '#ui/status/LoadedView.tsx';
import { Skeleton } from '#ui/status/Skeleton.tsx';
import { useAssistantStore } from '../assistantStore.ts';
import type { Routine } from '../records.ts';
import { useStoredPart } from '../useStoredPart.ts';
import { RoutineEditor } from './RoutineEditor.tsx';
import { RoutineRow } from './RoutineRow.tsx';
import { useRoutineRuns } from './useRoutineRuns.ts';
import { useRoutines } from './useRoutines.ts';

/** What the assistant does by itself. */
export function RoutinesTab() {
  const { t } = useTranslation();
  const loaded = useStoredPart('routines');
  const routines = useRoutines();
  const history = useRoutineRuns(routines.started);
  const [confirm, dialog] = useConfirm();
  const [edited, setEdited] = useState<{ routine?: Routine }>();
  const hasSkills = useAssistantCapabilityStore(({ capabilities }) => capabilities.skills);
  useEffect(() => {
    const { loadSkills } = useAssistantStore.getState();
    if (hasSkills) loadSkills().catch(() => undefined);
  }, [hasSkills]);

  async function remove(routine: Routine): Promise<void> {
    const wanted = await confirm({
      title: t('assistant.settings.routines.deleteTitle'),
      description: t('assistant.settings.routines.deleteDescription', { name: routine.name }),
      confirmLabel: t('assistant.settings.routines.delete'),
      danger: true,
    });
    if (wanted) await routines.remove(routine);
  }

  const title = t('assistant.settings.tabs.routines');
  return (
    <PageSection
      title={title}
      action={
        <Button variant="secondary" size="sm" onClick={() => setEdited({})}>
          <PlusIcon size={15} />
          {t('assistant.settings.routines.create')}
        </Button>
      }
    >
      <p className="text-sm text-muted">{t('assistant.settings.routines.intro')}</p>
      <LoadedView
        loaded={loaded}
        variant="inline"
        message={t('assistant.settings.routines.loadFailed')}
        placeholder={<Skeleton variant="rows" rows={2} />}
      >
        {(items) =>
          items.length === 0 ? (
            <EmptyState
              compact
              icon={RepeatIcon}
              title={t('assistant.settings.routines.empty')}
              hint={t('assistant.settings.routines.emptyHint')}
            />
          ) : (
            <ul aria-label={title} className="vl-card divide-y divide-line text-sm">
              {items.map((routine) => (
                <RoutineRow
                  key={routine.routine_id}
                  routine={routine}
                  busy={routine.routine_id === routines.busyId}
                  canRun={!history.isFollowing}
                  runs={routine.routine_id === history.openId ? history.runs : undefined}
                  onToggle={(enabled) => void routines.setEnabled(routine, enabled)}
                  onRun={() => void routines.runNow(routine)}
                  onShowRuns={() => history.toggle(routine.routine_id)}
                  onEdit={() => setEdited({ routine })}
                  onDelete={() => void remove(routine)}
                />
              ))}
            </ul>
          )
        }
      </LoadedView>
      <RoutineEditor edited={edited} onClose={() => setEdited(undefined)} />
      {dialog}
    </PageSection>
  );
}
