import { useState } from 'react';
import { Link, useSearchParams } from 'react-router';
import { openBesidePage } from '#features/assistant/reviewPane.ts';
import { useDesktopProjectStore } from '#features/projects/device/desktopProjectStore.ts';
import { getProjectsBridge } from '#features/projects/device/projectsBridge.ts';
import { useSnapshotSync } from '#features/projects/device/useSnapshotSync.ts';
import { FileReview } from '#features/projects/files/FileReview.tsx';
import { fileFailureKey } from '#features/projects/files/readProjectFile.ts';
import { canEditProject } from '#features/projects/projectRights.ts';
import type { ProjectRecord } from '#features/projects/records.ts';
import { isDesktopHost } from '#hosts/facts.ts';
import { appRoutes } from '#routing/paths.ts';
import { useTranslation } from '#texts/texts.ts';
import { Button } from '#ui/base/Button.tsx';
import { EmptyState } from '#ui/common/EmptyState.tsx';
import { SegmentedTabs } from '#ui/form/SegmentedTabs.tsx';
import { CloudIcon } from '#ui/icons/icons.ts';
import { PageSection } from '#ui/page/PageSection.tsx';
import type { ProjectTabProps } from '../frame/projectTabs.ts';
import { LocalFolder } from '../overview/LocalFolder.tsx';
import { CloudStatusRow } from './CloudStatusRow.tsx';
import { FileBrowser } from './FileBrowser.tsx';
import { FilePane } from './FilePane.tsx';
import { useCloudFolder } from './useCloudFolder.ts';
import { useLocalFolder } from './useLocalFolder.ts';

/** The file that the address names, or all files. */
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
  const { project_id: projectId, role } = project;
  const bound = useDesktopProjectStore(({ bindings }) => bindings[projectId]);
  const binding = getProjectsBridge() && bound;
  const source = !binding || query.get('source') === 'cloud' ? 'cloud' : 'local';
  const cloud = useCloudFolder(projectId);
  const local = useLocalFolder(projectId, source === 'local' ? binding : undefined);
  const canEdit = canEditProject(role);
  const sync = useSnapshotSync(projectId, canEdit, () => {
    void cloud.entries.reload();
    void reload();
  });
  const { listing } = cloud;
  const isEmpty = listing?.files.length === 0;

  return (
    <PageSection>
      {binding && (
        <SegmentedTabs
          sizing="content"
          className="self-start"
          label={t('projects.detail.tabs.files')}
          value={source}
          tabs={[
            { value: 'local', label: t('projects.cloud.tabLocal') },
            { value: 'cloud', label: t('projects.cloud.tabCloud') },
          ]}
          onChange={(wanted) =>
            setQuery(wanted === 'cloud' ? { source: 'cloud' } : {}, { replace: true })
          }
        />
      )}
      {(binding || !isEmpty) && (
        <CloudStatusRow state={listing?.state} sync={sync} canEdit={canEdit} />
      )}
      {source === 'local' && (
        <LocalFiles projectId={projectId} root={binding!.folderName} folder={local} />
      )}
      {source === 'cloud' && !isEmpty && <CloudFiles projectId={projectId} folder={cloud} />}
      {source === 'cloud' && isEmpty && (
        <EmptyCloud project={project} reload={reload} isBound={binding !== undefined} />
      )}
    </PageSection>
  );
}

interface LocalFilesProps {
  projectId: string;
  root: string;
  folder: ReturnType<typeof useLocalFolder>;
}

function LocalFiles({ projectId, root, folder }: LocalFilesProps) {
  const { t } = useTranslation();
  const [path, setPath] = useState<string>();
  const file = path === undefined ? undefined : { projectId, path, source: 'local' as const };
  return (
    <FileBrowser
      root={root || t('projects.files.root')}
      folder={{
        ...folder,
        open(wanted) {
          setPath(undefined);
          folder.open(wanted);
        },
      }}
      failure={t(fileFailureKey(folder.entries.error))}
      openPath={path}
      onOpenFile={(wanted) => {
        const isBeside = openBesidePage({ kind: 'file', projectId, path: wanted, source: 'local' });
        if (!isBeside) setPath(wanted);
      }}
      preview={file && <FilePane opened={file} onClose={() => setPath(undefined)} />}
    />
  );
}

interface CloudFilesProps {
  projectId: string;
  folder: ReturnType<typeof useCloudFolder>;
}

function CloudFiles({ projectId, folder }: CloudFilesProps) {
  const { t } = useTranslation();
  const [path, setPath] = useState<string>();
  const file = folder.listing?.files.find((each) => each.path === path);
  const opened = file && {
    projectId,
    path: file.path,
    source: 'cloud' as const,
    versionId: file.version_id,
  };
  return (
    <FileBrowser
      root={t('projects.cloud.tabCloud')}
      folder={{
        ...folder,
        open(wanted) {
          setPath(undefined);
          folder.open(wanted);
        },
      }}
      failure={t('projects.cloud.loadFailed')}
      openPath={path}
      onOpenFile={setPath}
      preview={opened && <FilePane opened={opened} onClose={() => setPath(undefined)} />}
    />
  );
}

interface EmptyCloudProps {
  project: ProjectRecord;
  reload: () => Promise<void>;
  isBound: boolean;
}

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
