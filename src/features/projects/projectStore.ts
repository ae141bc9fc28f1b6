import '#base/unbuilt.ts';
import { projectApi } from './api.ts';
import { createSessionStore } from '#transport/session/sessionStore.ts';
import { sessionFlight } from '#transport/session/sessionFlight.ts';
import type { ProjectScope } from './calls.ts';
import type { ProjectRecord } from './records.ts';

export interface ProjectScopeState {
  /** Absent until the list has been loaded. */
  items?: ProjectRecord[];
  loading: boolean;
  /** The failure of the last attempt to load the list. */
  error?: unknown;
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
  (set, get, guard) => {
    const change = (scope: ProjectScope, state: Partial<ProjectScopeState>) =>
      set(({ scopes }) => ({ scopes: { ...scopes, [scope]: { ...scopes[scope], ...state } } }));

    return {
      /** A failure stays in the state. */
      loadProjects: sessionFlight(
        async (scope: ProjectScope) => {
          const isCurrent = guard();
          change(scope, { loading: true, error: undefined });
          try {
            const { items } = await projectApi.listProjects(scope);
            if (isCurrent()) change(scope, { items, loading: false });
          } catch (error) {
            if (isCurrent()) change(scope, { error, loading: false });
          }
        },
        (scope) => scope,
      ),
      /** Puts a new or changed project into the lists that have been loaded. */
      upsertProject(project: ProjectRecord) {
        for (const scope of Object.keys(belongs) as ProjectScope[]) {
          const { items } = get().scopes[scope];
          const index = items?.findIndex(({ project_id }) => project_id === project.project_id);
          if (items && index! >= 0) change(scope, { items: items.with(index!, project) });
          else if (items && belongs[scope](project)) change(scope, { items: [project, ...items] });
        }
      },
    };
  },
);
