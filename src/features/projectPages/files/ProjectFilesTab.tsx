import { Link, useSearchParams } from 'react-router';
import { useDesktopProjectStore } from '#features/projects/device/desktopProjectStore.ts';
import { getProjectsBridge } from '#features/projects/device/projectsBridge.ts';
import { FileReview } from '#features/projects/files/FileReview.tsx';
import { fileFailureKey } from '#features/projects/files/readProjectFile.ts';
import type { ProjectRecord } from '#features/projects/records.ts';
import { isDesktopHost } from '#hosts/facts.ts';
import { appRoutes } from '#routing/paths.ts';
import { useTranslation } from '#i18n/texts.ts';
import { Button } from '#ui/base/Button.tsx';
import { EmptyState } from '#ui/common/EmptyState.tsx';
import { SegmentedTabs } from '#ui/form/SegmentedTabs.tsx';
import { CloudIcon } from '#ui/icons/icons.ts';
import { PageSection } from '#ui/page/PageSection.tsx';
import type { ProjectTabProps } from '../frame/projectTabs.ts';
import { LocalFolder } from '../overview/LocalFolder.tsx';
import { CloudStatusRow } from './CloudStatusRow.tsx';
import { ProjectFolder } from './ProjectFolder.tsx';
import { useCloudFolder } from './useCloudFolder.ts';
import { useLocalFolder } from './useLocalFolder.ts';

interface EmptyCloudProps {
  project: ProjectRecord;
  reload: () => Promise<void>;
  isBound: boolean;
}

/** Explains how to upload files to the cloud. */
function EmptyCloud({ project, reload, isBound }: EmptyCloudProps) {
  const { t } = useTranslation();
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

/** Shows the file in the URL, or a list of the project's files. */
export function ProjectFilesTab(tab: ProjectTabProps) {
  const [query] = useSearchParams();
  const path = query.get('file');
  const source = query.get('source') === 'cloud' ? 'cloud' : 'local';
  if (!path) return <ProjectFiles {...tab} />;
  const projectId = tab.project.project_id;
  return <FileReview key={`${source} ${path}`} item={{ projectId, path, source }} />;
}

function ProjectFiles({ project, reload }: ProjectTabProps) {
  const { t } = useTranslation();
  const [query, setQuery] = useSearchParams();
  const { project_id: projectId } = project;
  const bound = useDesktopProjectStore(({ bindings }) => bindings[projectId]);
  const binding = getProjectsBridge() && bound;
  const source = !binding || query.get('source') === 'cloud' ? 'cloud' : 'local';
  const cloud = useCloudFolder(projectId);
  const local = useLocalFolder(projectId, source === 'local' ? binding : undefined);
  const { listing } = cloud;
  const isEmpty = listing?.files.length === 0;

  return (
    <PageSection>
      {binding && (
        <SegmentedTabs
          sizing="content"
          label={t('projects.detail.tabs.files')}
          value={source}
          tabs={[
            { value: 'local', label: t('projects.cloud.tabLocal') },
            { value: 'cloud', label: t('projects.cloud.tabCloud') },
          ]}
          onChange={(source) =>
            setQuery(source === 'cloud' ? { source: 'cloud' } : {}, { replace: true })
          }
        />
      )}
      <CloudStatusRow
        project={project}
        state={listing?.state}
        failed={cloud.entries.error !== undefined}
        onSynced={() => {
          void cloud.entries.reload();
          if (source === 'local') void local.entries.reload();
          void reload();
        }}
      />
      {source === 'local' && (
        <ProjectFolder
          projectId={projectId}
          source="local"
          root={binding!.folderName || t('projects.files.root')}
          folder={local}
          failure={t(fileFailureKey(local.entries.error, 'projects.files.loadFailed'))}
        />
      )}
      {source === 'cloud' && !isEmpty && (
        <ProjectFolder
          projectId={projectId}
          source="cloud"
          root={t('projects.cloud.tabCloud')}
          folder={cloud}
          failure={t('projects.cloud.loadFailed')}
        />
      )}
      {source === 'cloud' && isEmpty && (
        <EmptyCloud project={project} reload={reload} isBound={binding !== undefined} />
      )}
    </PageSection>
  );
}
