/*
 * Watches the folder syncs in the store and turns their questions and failures into toasts,
 * without rendering anything itself. Two selectors each pick the id of one project, and an effect
 * shows a toast when that id changes. The function that `show` returns serves as the effect's
 * cleanup, so the toast goes away once the id changes or the component unmounts.
 */
import { useEffect, useEffectEvent } from 'react';
import { useTranslation } from '#i18n/texts.ts';
import { openAppPath, useCurrentPath } from '#routing/navigation.ts';
import { appRoutes } from '#routing/paths.ts';
import { toErrorInfo } from '#transport/failures/errorInfo.ts';
import { useToast } from '#ui/toast/useToast.ts';
import { useProjectStore } from '../projectStore.ts';
import { useFolderSyncs } from './folderSyncs.ts';
import { SnapshotSyncError } from './syncReport.ts';

/**
 * Shows a toast when the sync of a project's files has failed, or when it waits for an answer while the user is on
 * another page.
 */
export function FolderSyncNotice() {
  const { t } = useTranslation();
  const show = useToast();
  const path = useCurrentPath();
  // Finds only the first waiting project, so a second one gets its toast after the first is
  // answered or its files page is opened.
  const waiting = useFolderSyncs(({ syncs }) =>
    Object.keys(syncs).find((id) => syncs[id]!.question && path !== appRoutes.project(id, 'files')),
  );
  const broken = useFolderSyncs(({ syncs }) => Object.keys(syncs).find((id) => syncs[id]!.failure));
  const nameOf = (projectId: string) => useProjectStore.getState().projects[projectId]?.name ?? '';
  const view = (projectId: string) => ({
    label: t('common.view'),
    onClick: () => openAppPath(appRoutes.project(projectId, 'files')),
  });

  const showQuestionToast = useEffectEvent((projectId: string) =>
    show(t('projects.cloud.waits', { name: nameOf(projectId) }), 'warning', {
      persistent: true,
      action: view(projectId),
    }),
  );
  useEffect(() => (waiting ? showQuestionToast(waiting) : undefined), [waiting]);

  // An effect event reads the current path without making it a dependency, so changing the page
  // later doesn't show the same failure again.
  const showFailureToast = useEffectEvent((projectId: string) => {
    const { syncs, forgetFailure } = useFolderSyncs.getState();
    const { failure } = syncs[projectId]!;
    const { diagnostics } = toErrorInfo(failure);
    const noticeProps = { diagnostics, onClose: () => forgetFailure(projectId) };
    if (path === appRoutes.project(projectId, 'files')) {
      // This is `false` for other kinds of errors, so the general message below takes over.
      const reason = failure instanceof SnapshotSyncError && failure.text;
      return show(t(reason || 'projects.cloud.syncFailed'), 'error', noticeProps);
    }
    return show(t('projects.cloud.brokenOff', { name: nameOf(projectId) }), 'error', {
      ...noticeProps,
      persistent: true,
      action: view(projectId),
    });
  });
  // A new sync clears the failure, which dismisses the toast.
  useEffect(() => (broken ? showFailureToast(broken) : undefined), [broken]);
  return null;
}
