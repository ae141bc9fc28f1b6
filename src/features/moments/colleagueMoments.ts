import { isRecord } from '#base/isRecord.ts';
import { limitConcurrency } from '#base/limitConcurrency.ts';
import { singleFlight } from '#base/singleFlight.ts';
import { projectApi } from '#features/projects/api.ts';
import { isProjectGone } from '#features/projects/failures.ts';
import { noteOwnRecordings } from '#features/projects/ownRecordings.ts';
import { canEditProject } from '#features/projects/projectRights.ts';
import type { ProjectRecord } from '#features/projects/records.ts';
import { collectAllPages } from '#transport/calls/pages.ts';
import { createSessionStore } from '#transport/session/sessionStore.ts';
import { accessTokenUserId } from '#transport/session/tokens.ts';
import { userRecord } from '#transport/session/userStorage.ts';

/**
 * What the user may do with the transcript and summary of a colleague's moment. Only the owner may do anything else.
 */
export type ColleagueAccess = 'read' | 'edit';

/** The user's access to a moment in each project that contains the moment, by project id. */
type AccessByProject = Record<string, ColleagueAccess>;

/**
 * The user's access to the moments of colleagues, by moment id. The service doesn't say who owns a moment. So this tab
 * remembers which moments in the lists of projects belong to colleagues.
 */
const storedAccess = () =>
  userRecord(
    'colleagueMoments',
    (stored) => (isRecord(stored) ? (stored as Record<number, AccessByProject | undefined>) : {}),
    { inTab: true },
  );

export function noteColleagueMoments(
  momentIds: readonly number[],
  { access, projectId }: { access: ColleagueAccess; projectId: string },
): void {
  const { read, write } = storedAccess();
  const before = read();
  const changed = momentIds.map((id) => [id, { ...before[id], [projectId]: access }]);
  write({ ...before, ...Object.fromEntries(changed) });
}

const accessOf = ({ role }: Pick<ProjectRecord, 'role'>): ColleagueAccess =>
  canEditProject(role) ? 'edit' : 'read';

/** Loads one page of a project's moments, and remembers which of them belong to the user and which to colleagues. */
export async function readProjectMoments(
  { project_id, name, role }: Pick<ProjectRecord, 'project_id' | 'name' | 'role'>,
  pageToken?: string,
) {
  const page = await projectApi.listProjectMoments(project_id, pageToken);
  const userId = String(accessTokenUserId());
  const access = accessOf({ role });
  const ofColleagues = page.items.filter(({ linked_by }) =>
    linked_by ? linked_by.user_id !== userId : access === 'read',
  );
  noteColleagueMoments(
    ofColleagues.map(({ moment_id }) => moment_id),
    { access, projectId: project_id },
  );
  const own = page.items
    .filter(({ linked_by }) => linked_by?.user_id === userId)
    .map(({ moment_id }) => moment_id);
  const isWhole = !pageToken && !page.next_page_token;
  noteOwnRecordings({ id: project_id, name }, (before) => (isWhole ? own : [...before, ...own]));
  return page;
}

/** Limits parallel requests, because the browser needs free connections if the user starts a recording. */
const parallelSearches = 4;

/** Searches the user's projects for moments of colleagues. Needed when the user opens a moment directly by its URL. */
export const useProjectSearch = createSessionStore(
  // The number increases after each search, so that `useColleagueAccess` reads the stored access again.
  () => ({ searches: 0 }),
  (set, _get, signal) => {
    /** The number of moments in each project at the last search. Projects with the same number now are skipped. */
    const counts = new Map<string, number>();
    const search = singleFlight(async () => {
      const projects = await collectAllPages((token) => projectApi.listProjects('all', token));
      const inTurn = limitConcurrency(parallelSearches);
      const searchProject = async (project: ProjectRecord) => {
        const { project_id: id, linked_moment_count: count } = project;
        if (signal.aborted || count === (counts.get(id) ?? 0)) return;
        await collectAllPages((token) => readProjectMoments(project, token));
        counts.set(id, count);
      };
      await Promise.all(projects.map((project) => inTurn(() => searchProject(project))));
      return projects;
    });
    async function findColleagueMoments(): Promise<void> {
      // If the search fails, the moment counts as the user's own. The service still refuses forbidden changes.
      await search().catch(() => {});
      set(({ searches }) => ({ searches: searches + 1 }));
    }
    return {
      findColleagueMoments,

      /**
       * Searches all projects again, and returns them. Unlike `findColleagueMoments`, this function rejects if the search
       * fails.
       */
      searchProjects(): Promise<ProjectRecord[]> {
        // Search all projects, because the moments of a project may have changed although their number is the same.
        counts.clear();
        return search();
      },

      /**
       * Reads the user's current role in each project that contains the moment, because roles and memberships can
       * change.
       */
      async refreshColleagueAccess(momentId: number): Promise<void> {
        const projectIds = Object.keys(storedAccess().read()[momentId] ?? {}).filter(Boolean);
        const projects = await Promise.all(
          projectIds.map((id) =>
            projectApi.getProject(id).catch((failure: unknown) => {
              if (!isProjectGone(failure)) throw failure;
            }),
          ),
        );
        const accessByProject = projects.flatMap((project) =>
          project ? [[project.project_id, accessOf(project)] as const] : [],
        );
        if (signal.aborted) return;
        // The user can no longer open any of the known projects, but another project may contain the moment.
        if (accessByProject.length === 0) return findColleagueMoments();
        const { read, write } = storedAccess();
        write({ ...read(), [momentId]: Object.fromEntries(accessByProject) });
        set(({ searches }) => ({ searches: searches + 1 }));
      },
    };
  },
);

/** Returns what the user may do with a colleague's moment, or undefined for the user's own moments. */
export function colleagueAccess(momentId: number): ColleagueAccess | undefined {
  const accesses = Object.values(storedAccess().read()[momentId] ?? {});
  return accesses.includes('edit') ? 'edit' : accesses[0];
}

/** Returns the result of `colleagueAccess`, and renders again after each search of the projects. */
export const useColleagueAccess = (momentId = 0): ColleagueAccess | undefined =>
  useProjectSearch(() => colleagueAccess(momentId));
