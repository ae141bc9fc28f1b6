/*
 * Lists projects for the scope in the URL and hosts the sheet for creating one. The scope drives
 * the data: changing the tab updates the query parameter, which selects another list from the
 * store and triggers its load. The store holds the items, the error and the token for the next
 * page, while this page holds only whether the sheet is open.
 */
import { useEffect, useState } from 'react';
import type { ProjectScope } from '#features/projects/calls.ts';
import { LocalProjectImport } from '#features/projects/LocalProjectImport.tsx';
import { NewProjectForm } from '#features/projects/NewProjectForm.tsx';
import { useProjectList, useProjectStore } from '#features/projects/projectStore.ts';
import { useCreateProjectForm } from '#features/projects/useCreateProjectForm.ts';
import { useTranslation } from '#i18n/texts.ts';
import { useQueryParam } from '#routing/navigation.ts';
import { Button } from '#ui/base/Button.tsx';
import { EmptyState } from '#ui/common/EmptyState.tsx';
import { List } from '#ui/common/ListRow.tsx';
import { useRevalidation } from '#ui/environment/revalidateOnReturn.ts';
import { SegmentedTabs } from '#ui/form/SegmentedTabs.tsx';
import { FolderIcon, PlusIcon } from '#ui/icons/icons.ts';
import { PageFrame } from '#ui/page/PageFrame.tsx';
import { PageHeader } from '#ui/page/PageHeader.tsx';
import { EditorSheet } from '#ui/saving/EditorSheet.tsx';
import { LoadedView } from '#ui/status/LoadedView.tsx';
import { MoreButton } from '#ui/status/MoreButton.tsx';
import { ProjectRow } from './ProjectRow.tsx';

/**
 * The order here is the order of the tabs. Each value also completes a text key, such as
 * `projects.scopes.owned`, so a new scope needs its texts as well.
 */
const scopes = ['all', 'owned', 'shared'] as const satisfies ProjectScope[];

/** Lists the user's projects, with a form to create a new project. */
export default function ProjectsPage() {
  const { t } = useTranslation();
  const [wantedScope, setScope] = useQueryParam('scope');
  // The parameter can hold any text, so it is matched against the known scopes: `owned` stays
  // `owned`, while `xyz` or a missing value becomes `all`.
  const scope = scopes.find((each) => each === wantedScope) ?? 'all';
  const [creating, setCreating] = useState(false);
  // The callback closes the sheet from within the form's hook. The form's state lives here rather
  // than in `NewProjectForm`, which is mounted only while the sheet is open.
  const form = useCreateProjectForm(() => setCreating(false));
  const { items, error, loading, nextPageToken } = useProjectList(scope);
  const loadProjects = useProjectStore((store) => store.loadProjects);
  // `void` makes the effect return undefined. React would otherwise take the returned promise for
  // a cleanup function.
  useEffect(() => void loadProjects(scope), [scope, loadProjects]);
  useRevalidation(() => loadProjects(scope), { eachMinute: true });

  // Clears the name's error too. Since the form state outlives the sheet, the old message would
  // still be there when the sheet opens again.
  function closeForm(): void {
    form.clearNameError();
    setCreating(false);
  }

  const title = t('projects.title');
  // Builds the same button for two places: secondary in the header and primary in an empty list.
  // The `shared` scope has no such button when empty, because a project that the user creates
  // isn't one shared by others.
  const create = (variant: 'primary' | 'secondary') => (
    <Button variant={variant} size="sm" onClick={() => setCreating(true)}>
      <PlusIcon size={15} />
      {t('projects.create')}
    </Button>
  );
  return (
    <PageFrame>
      <PageHeader
        title={title}
        actions={
          <>
            {create('secondary')}
            <LocalProjectImport />
          </>
        }
      />
      <div className="flex flex-col gap-4">
        <SegmentedTabs
          sizing="content"
          label={title}
          value={scope}
          tabs={scopes.map((value) => ({ value, label: t(`projects.scopes.${value}`) }))}
          onChange={setScope}
        />
        <LoadedView
          loaded={{
            value: items,
            // If a reload fails, keep showing the list that was loaded before.
            error: items ? undefined : error,
            // Loads the list without the second argument, whereas the button for more projects
            // passes `true`. That button also receives the error hidden above, so a failure still
            // shows there if more pages exist.
            reload: () => loadProjects(scope),
          }}
          message={t('projects.loadFailed')}
        >
          {(projects) =>
            projects.length === 0 ? (
              <EmptyState
                icon={FolderIcon}
                title={t(`projects.empty.${scope}`)}
                action={scope !== 'shared' && create('primary')}
              />
            ) : (
              <List label={title}>
                {projects.map((project) => (
                  <ProjectRow key={project.project_id} project={project} />
                ))}
              </List>
            )
          }
        </LoadedView>
        {nextPageToken && (
          <MoreButton
            list={{ more: { loading, error }, loadMore: () => loadProjects(scope, true) }}
            label={t('projects.loadMore')}
          />
        )}
      </div>
      <EditorSheet
        open={creating}
        saving={form.saving}
        title={t('projects.form.createTitle')}
        width="min(28rem, 100%)"
        onClose={closeForm}
      >
        {creating && <NewProjectForm form={form} onClose={closeForm} />}
      </EditorSheet>
    </PageFrame>
  );
}
