import { useEffect, useEffectEvent } from 'react';
import { openAppPath, useCurrentPath } from '#routing/navigation.ts';
import { appRoutes } from '#routing/paths.ts';
import { useTranslation } from '#i18n/texts.ts';
import { useToast } from '#ui/toast/useToast.ts';
import { useProjectStore } from '../projectStore.ts';
import { useFolderSyncs } from './folderSyncs.ts';

/** Tells whoever has left the files of a project that their sync waits for an answer. */
export function FolderSyncNotice() {
  const { t } = useTranslation();
  const show = useToast();
  const path = useCurrentPath();
  const waiting = useFolderSyncs(({ syncs }) =>
    Object.keys(syncs).find((id) => syncs[id]!.question && path !== appRoutes.project(id, 'files')),
  );
  const tell = useEffectEvent((projectId: string) => {
    const { name = '' } = useProjectStore.getState().projects[projectId] ?? {};
    const onClick = () => openAppPath(appRoutes.project(projectId, 'files'));
    return show(t('projects.cloud.waits', { name }), 'warning', {
      persistent: true,
      action: { label: t('common.view'), onClick },
    });
  });
  useEffect(() => (waiting ? tell(waiting) : undefined), [waiting]);
  return null;
}
