import { useMemo } from 'react';
import { createFreshLoader } from '#base/freshLoader.ts';
import { loadInto } from '#base/loading.ts';
import { singleFlight } from '#base/singleFlight.ts';
import { emptyView, type PagedList, loadNextPage, readAgain } from '#transport/calls/pagedList.ts';
import { createSessionStore } from '#transport/session/sessionStore.ts';
import { projectApi } from './api.ts';
import type { ProjectScope } from './calls.ts';
import type { ProjectRecord } from './records.ts';

interface Projects {
  scopes: Record<ProjectScope, PagedList>;
  /** The latest known version of each project, by project id. */
  projects: Record<string, ProjectRecord>;
}

const belongs: Record<ProjectScope, (project: ProjectRecord) => boolean> = {
  all: () => true,
  owned: ({ role }) => role === 'owner',
  shared: ({ role }) => role !== 'owner',
};
const scopeNames = Object.keys(belongs) as ProjectScope[];

const byId = (projects: readonly ProjectRecord[]) =>
  Object.fromEntries(projects.map((project) => [project.project_id, project]));

export const useProjectStore = createSessionStore(
  (): Projects => ({
    scopes: { all: emptyView, owned: emptyView, shared: emptyView },
    projects: {},
  }),
  (set, get) => {
    const loader = createFreshLoader();
    const listOf = (scope: ProjectScope) => ({
      get: () => get().scopes[scope],
      change: (step: Partial<PagedList>) =>
        set(({ scopes }) => ({ scopes: { ...scopes, [scope]: { ...scopes[scope], ...step } } })),
      readPage: (token?: string) => loader.load(() => projectApi.listProjects(scope, token)),
      idOf: ({ project_id }: ProjectRecord) => project_id,
      storeItems: (items: ProjectRecord[]) =>
        set(({ projects }) => ({ projects: { ...projects, ...byId(items) } })),
      // `loader` repeats a request during which a project has changed, so no response is outdated.
      watchChanges: () => () => false,
    });

    function storeProject(project: ProjectRecord): void {
      const id = project.project_id;
      set(({ projects }) => ({ projects: { ...projects, [id]: project } }));
      for (const scope of scopeNames) {
        const { ids, loaded } = get().scopes[scope];
        if (loaded && belongs[scope](project) && !ids.includes(id))
          listOf(scope).change({ ids: [id, ...ids] });
      }
    }

    return {
      /** Reloads a list, or loads its next page if `more` is set. */
      loadProjects: singleFlight(
        async (scope: ProjectScope, more = false) => {
          const list = listOf(scope);
          if (more) return loadNextPage(list);
          return loadInto(list.change, async () => ({
            // A project may also change between the requests for two pages. In that case, load all pages again.
            ...(await loader.load(() => readAgain(list))),
            loaded: true,
          }));
        },
        (scope, more = false) => `${scope} ${more}`,
      ),
      /** Adds a new project to the loaded lists, or updates a known project. */
      upsertProject(project: ProjectRecord): void {
        loader.repeatRunning();
        storeProject(project);
      },
      removeProject(projectId: string): void {
        loader.repeatRunning();
        for (const scope of scopeNames) {
          const { ids } = get().scopes[scope];
          if (ids.includes(projectId))
            listOf(scope).change({ ids: ids.filter((id) => id !== projectId) });
        }
        const { [projectId]: _removed, ...projects } = get().projects;
        set({ projects });
      },
      /** Reloads a project. If the request fails, the store stays unchanged. */
      async fetchProject(projectId: string): Promise<ProjectRecord> {
        const project = await loader.load(() => projectApi.getProject(projectId));
        storeProject(project);
        return project;
      },
    };
  },
);

/** Returns a list of projects. `items` is undefined until the list has been loaded. */
export function useProjectList(scope: ProjectScope) {
  const { ids, loaded, ...list } = useProjectStore(({ scopes }) => scopes[scope]);
  const projects = useProjectStore((store) => store.projects);
  const items = useMemo(
    () => (loaded ? ids.flatMap((id) => projects[id] ?? []) : undefined),
    [ids, loaded, projects],
  );
  return { ...list, items };
}
