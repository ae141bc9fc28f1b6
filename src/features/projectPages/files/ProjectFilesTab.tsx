/*
 * Chooses between two views by the query string: with a `file` parameter it shows a review of that
 * file, and otherwise a list of files. The list joins two sources, the cloud and the folder bound
 * on this computer, and `source=cloud` in the URL decides between them. Both folder hooks keep
 * their own open folder and file, so switching the source doesn't move the other one. The status
 * row above the list takes its state from the cloud listing and, after a sync, triggers the
 * reloads.
 */
import { useSearchParams } from 'react-router';
import { useDesktopProjectStore } from '#features/projects/device/desktopProjectStore.ts';
import { getProjectsBridge } from '#features/projects/device/projectsBridge.ts';
import { FileReview } from '#features/projects/files/FileReview.tsx';
import { fileFailureKey } from '#features/projects/files/readProjectFile.ts';
import { useTranslation } from '#i18n/texts.ts';
import { SegmentedTabs } from '#ui/form/SegmentedTabs.tsx';
import { CloudIcon, HardDriveIcon } from '#ui/icons/icons.ts';
import { PageSection } from '#ui/page/PageSection.tsx';
import type { ProjectTabProps } from '../frame/projectTabs.ts';
import { CloudFiles } from './CloudFiles.tsx';
import { CloudStatusRow } from './CloudStatusRow.tsx';
import { ProjectFolder } from './ProjectFolder.tsx';
import { useCloudFolder } from './useCloudFolder.ts';
import { useLocalFolder } from './useLocalFolder.ts';

/** Shows the file in the URL, or a list of the project's files. */
export function ProjectFilesTab(tab: ProjectTabProps) {
  const [query] = useSearchParams();
  const path = query.get('file');
  // A missing or unknown value counts as local: `?file=a.md&source=x` reads the local `a.md`.
  const source = query.get('source') === 'cloud' ? 'cloud' : 'local';
  if (!path) return <ProjectFiles {...tab} />;
  const projectId = tab.project.project_id;
  // The source is part of the key because one path can exist in both places. Going from `local
  // a.md` to `cloud a.md` mounts a new review instead of reusing the state of the old one.
  return <FileReview key={`${source} ${path}`} item={{ projectId, path, source }} />;
}

function ProjectFiles({ project, reload }: ProjectTabProps) {
  const { t } = useTranslation();
  const [query, setQuery] = useSearchParams();
  const { project_id: projectId } = project;
  const bound = useDesktopProjectStore(({ bindings }) => bindings[projectId]);
  // A stored binding counts only where the bridge exists. Without the bridge the tabs are hidden
  // and the cloud files are shown, and `useLocalFolder` is never asked to list through a missing
  // bridge.
  const binding = getProjectsBridge() && bound;
  /** The folder on this computer whose files are shown. Undefined if those in the cloud are shown. */
  const shownBinding = query.get('source') === 'cloud' ? undefined : binding;
  // Loaded even while the local files are shown, since the status row needs the listing's state
  // and error in both views.
  const cloud = useCloudFolder(projectId);
  const local = useLocalFolder(projectId, shownBinding);

  return (
    <PageSection>
      {binding && (
        <SegmentedTabs
          sizing="content"
          label={t('projects.detail.tabs.files')}
          value={shownBinding ? 'local' : 'cloud'}
          tabs={[
            {
              value: 'local',
              label: (
                <>
                  <HardDriveIcon size={15} />
                  {t('projects.cloud.tabLocal')}
                </>
              ),
            },
            {
              value: 'cloud',
              label: (
                <>
                  <CloudIcon size={15} />
                  {t('projects.cloud.tabCloud')}
                </>
              ),
            },
          ]}
          onChange={(source) =>
            setQuery(source === 'cloud' ? { source: 'cloud' } : {}, { replace: true })
          }
        />
      )}
      <CloudStatusRow
        project={project}
        state={cloud.listing?.state}
        failed={cloud.entries.error !== undefined}
        onSynced={() => {
          void cloud.entries.reload();
          // Without a shown binding there is no local list on screen to reload.
          if (shownBinding) void local.entries.reload();
          void reload();
        }}
      />
      {shownBinding ? (
        <ProjectFolder
          projectId={projectId}
          source="local"
          root={shownBinding.folderName || t('projects.files.root')}
          folder={local}
          failure={t(fileFailureKey(local.entries.error, 'projects.files.loadFailed'))}
        />
      ) : (
        <CloudFiles
          project={project}
          cloud={cloud}
          isBound={binding !== undefined}
          reload={reload}
        />
      )}
    </PageSection>
  );
}
