import { useEffect, useEffectEvent } from 'react';
import { useTranslation } from '#i18n/texts.ts';
import { useLoaded } from '#ui/status/useLoaded.ts';
import { useErrorToast } from '#ui/toast/useErrorToast.ts';
import { isProjectGone } from './failures.ts';
import { useProjectStore } from './projectStore.ts';
import type { ProjectReference } from './records.ts';

interface MeetingProject {
  project?: ProjectReference;
  loading: boolean;
  /** Shows that recording for the project isn't possible, with a button to retry if that can help. */
  refuse: () => void;
}

/** Loads the project for which the user wants to record. Shows a message if the user isn't allowed to record for it. */
export function useMeetingProject(projectId: string): MeetingProject {
  const { t } = useTranslation();
  const report = useErrorToast();
  const { value, error, loading, reload } = useLoaded(projectId || undefined, () =>
    useProjectStore.getState().fetchProject(projectId),
  );
  const isReader = value?.role === 'viewer';

  function refuse(): void {
    const retry = { label: t('common.retry'), onClick: reload };
    report(error, {
      message: t('ui2.shell.meeting.projectUnavailable'),
      action: error === undefined || isProjectGone(error) ? undefined : retry,
    });
  }
  const showRefusal = useEffectEvent(refuse);
  useEffect(() => {
    if (isReader || error !== undefined) showRefusal();
  }, [isReader, error]);

  return {
    project: value && !isReader ? { id: value.project_id, name: value.name } : undefined,
    loading,
    refuse,
  };
}
