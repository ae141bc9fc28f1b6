import { useEffect, useEffectEvent } from 'react';
import { useTranslation } from '#texts/texts.ts';
import { useLoaded } from '#ui/status/useLoaded.ts';
import { useErrorToast } from '#ui/toast/useErrorToast.ts';
import { useProjectStore } from './projectStore.ts';
import type { ProjectReference } from './records.ts';

/** The project that a recording is to belong to. Whoever may only read in it is told that they can't record there. */
export function useMeetingProject(projectId: string): {
  project?: ProjectReference;
  loading: boolean;
} {
  const { t } = useTranslation();
  const report = useErrorToast();
  const { value, error, reload } = useLoaded(projectId || undefined, () =>
    useProjectStore.getState().fetchProject(projectId),
  );
  const isReader = value?.role === 'viewer';

  const refuse = useEffectEvent(() => {
    const retry = { label: t('common.retry'), onClick: reload };
    report(error, undefined, {
      message: t('ui2.shell.meeting.projectUnavailable'),
      action: error === undefined ? undefined : retry,
    });
  });
  useEffect(() => {
    if (isReader || error !== undefined) refuse();
  }, [isReader, error]);

  return {
    project: value && !isReader ? { id: value.project_id, name: value.name } : undefined,
    loading: projectId !== '' && !value && error === undefined,
  };
}
