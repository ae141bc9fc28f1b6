import { Link } from 'react-router';
import type { ProjectRecord } from '#features/projects/records.ts';
import { isDesktopHost } from '#hosts/facts.ts';
import { useTranslation } from '#i18n/texts.ts';
import { appRoutes } from '#routing/paths.ts';
import { Button } from '#ui/base/Button.tsx';
import { EmptyState } from '#ui/common/EmptyState.tsx';
import { CloudIcon } from '#ui/icons/icons.ts';
import { LocalFolder } from '../overview/LocalFolder.tsx';
import { ProjectFolder } from './ProjectFolder.tsx';
import type { useCloudFolder } from './useCloudFolder.ts';

interface CloudFilesProps {
  project: ProjectRecord;
  cloud: ReturnType<typeof useCloudFolder>;
  /** Whether the project has a folder on this computer. */
  isBound: boolean;
  /** Reloads the project. */
  reload: () => Promise<void>;
}

/** Lists the project's files in the cloud. If there are none, explains how to upload them. */
export function CloudFiles({ project, cloud, isBound, reload }: CloudFilesProps) {
  const { t } = useTranslation();
  // `ProjectFolder` also shows that the list is loading or could not be loaded.
  if (cloud.listing?.files.length !== 0)
    return (
      <ProjectFolder
        projectId={project.project_id}
        source="cloud"
        root={t('projects.cloud.tabCloud')}
        folder={cloud}
        failure={t('projects.cloud.loadFailed')}
      />
    );
  return (
    <>
      <EmptyState
        icon={CloudIcon}
        title={t('projects.cloud.empty')}
        hint={t('projects.cloud.emptyHint')}
        action={
          !isDesktopHost() && (
            <Button asChild variant="secondary" size="sm">
              <Link to={appRoutes.download}>{t('projects.polish.downloadDesktop')}</Link>
            </Button>
          )
        }
      />
      {isDesktopHost() && !isBound && <LocalFolder project={project} reload={reload} />}
    </>
  );
}
