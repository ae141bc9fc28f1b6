import '#base/unbuilt.ts';
import { type Loading, loadInto } from '#base/loading.ts';
import { singleFlight } from '#base/singleFlight.ts';
import { createSessionStore } from '#transport/session/sessionStore.ts';
import { projectApi } from './api.ts';
import type { ProjectScope } from './calls.ts';
import type { ProjectRecord } from './records.ts';

interface ProjectScopeState extends Loading {
  /** Absent until the list has been loaded. */
  items?: ProjectRecord[];
}

type Scopes = Record<ProjectScope, ProjectScopeState>;

const belongs: Record<ProjectScope, (project: ProjectRecord) => boolean> = {
  all: () => true,
  owned: ({ role }) => role === 'owner',
  shared: ({ role }) => role !== 'owner',
};

/** The user's projects. */
export const useProjectStore = createSessionStore(
  (): { scopes: Scopes } => ({
    scopes: { all: { loading: false }, owned: { loading: false }, shared: { loading: false } },
  }),
  (set, get) => {
    const change = (scope: ProjectScope, state: Partial<ProjectScopeState>) =>
      set(({ scopes }) => ({ scopes: { ...scopes, [scope]: { ...scopes[scope], ...state } } }));

    /** Puts a new or changed project into the lists that have been loaded. */
    function upsertProject(project: ProjectRecord): void {
      for (const scope of Object.keys(belongs) as ProjectScope[]) {
        const { items } = get().scopes[scope];
        const index = items?.findIndex(({ project_id }) => project_id === project.project_id);
        if (items && index! >= 0) change(scope, { items: items.with(index!, project) });
        else if (items && belongs[scope](project)) change(scope, { items: [project, ...items] });
      }
    }

    return {
      loadProjects: singleFlight(
        (scope: ProjectScope) =>
          loadInto(
            (step) => change(scope, step),
            async () => ({ items: (await projectApi.listProjects(scope)).items }),
          ),
        (scope) => scope,
      ),
      upsertProject,
      /** Reads one project anew. A failure changes nothing. */
      async fetchProject(projectId: string): Promise<ProjectRecord> {
        const project = await projectApi.getProject(projectId);
        upsertProject(project);
        return project;
      },
    };
  },
);
