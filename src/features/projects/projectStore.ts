import { createFreshReads } from '#base/freshReads.ts';
import { type Loading, loadInto } from '#base/loading.ts';
import { singleFlight } from '#base/singleFlight.ts';
import { createSessionStore } from '#transport/session/sessionStore.ts';
import { projectApi } from './api.ts';
import type { ProjectScope } from './calls.ts';
import type { ProjectRecord } from './records.ts';

interface ProjectScopeState extends Loading {
  /** Absent until the list has been loaded. */
  items?: ProjectRecord[];
  /** Empty when there is no further page. */
  nextPageToken: string;
}

interface Projects {
  scopes: Record<ProjectScope, ProjectScopeState>;
  /** The newest record of every project that has been seen, by its id. */
  projects: Record<string, ProjectRecord>;
}

const notLoaded: ProjectScopeState = { loading: false, nextPageToken: '' };

const belongs: Record<ProjectScope, (project: ProjectRecord) => boolean> = {
  all: () => true,
  owned: ({ role }) => role === 'owner',
  shared: ({ role }) => role !== 'owner',
};
const scopeNames = Object.keys(belongs) as ProjectScope[];

const byId = (projects: readonly ProjectRecord[]) =>
  Object.fromEntries(projects.map((project) => [project.project_id, project]));

/** The user's projects. */
export const useProjectStore = createSessionStore(
  (): Projects => ({
    scopes: { all: notLoaded, owned: notLoaded, shared: notLoaded },
    projects: {},
  }),
  (set, get) => {
    const reads = createFreshReads();
    const change = (scope: ProjectScope, state: Partial<ProjectScopeState>) =>
      set(({ scopes }) => ({ scopes: { ...scopes, [scope]: { ...scopes[scope], ...state } } }));

    async function load(scope: ProjectScope, more: boolean) {
      const token = more ? get().scopes[scope].nextPageToken : undefined;
      const page = await reads.read(() => projectApi.listProjects(scope, token));
      const listed = (more && get().scopes[scope].items) || [];
      const known = byId(listed);
      set(({ projects }) => ({ projects: { ...projects, ...byId(page.items) } }));
      return {
        items: [...listed, ...page.items.filter(({ project_id }) => !known[project_id])],
        nextPageToken: page.next_page_token,
      };
    }

    function place(project: ProjectRecord): void {
      for (const scope of scopeNames) {
        const { items } = get().scopes[scope];
        const index = items?.findIndex(({ project_id }) => project_id === project.project_id);
        if (items && index! >= 0) change(scope, { items: items.with(index!, project) });
        else if (items && belongs[scope](project)) change(scope, { items: [project, ...items] });
      }
      set(({ projects }) => ({ projects: { ...projects, [project.project_id]: project } }));
    }

    return {
      /** Loads the first page of a list anew, or the page that follows what is there. */
      loadProjects: singleFlight(
        async (scope: ProjectScope, more = false) => {
          if (more && !get().scopes[scope].nextPageToken) return;
          await loadInto(
            (step) => change(scope, step),
            () => load(scope, more),
          );
        },
        (scope, more = false) => `${scope} ${more}`,
      ),
      /** Puts a new or changed project into the lists that have been loaded. */
      upsertProject(project: ProjectRecord): void {
        reads.changed();
        place(project);
      },
      removeProject(projectId: string): void {
        reads.changed();
        for (const scope of scopeNames) {
          const items = get().scopes[scope].items;
          const left = items?.filter(({ project_id }) => project_id !== projectId);
          if (left?.length !== items?.length) change(scope, { items: left });
        }
        const { [projectId]: _removed, ...projects } = get().projects;
        set({ projects });
      },
      /** Reads one project anew. A failure changes nothing. */
      async fetchProject(projectId: string): Promise<ProjectRecord> {
        const project = await reads.read(() => projectApi.getProject(projectId));
        place(project);
        return project;
      },
    };
  },
);
