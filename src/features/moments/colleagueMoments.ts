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
import { userRecord } from '#transport/session/userStorage.ts';
import { currentUserId } from '#transport/session/currentUser.ts';

/** What may be done with the words of a colleague's moment. All else is up to whoever has made it. */
export type ColleagueAccess = 'read' | 'edit';

/** By the projects that it was found in: a user may do more in one than in another. */
type Places = Record<string, ColleagueAccess>;

/** Nothing in a moment says whose it is. The lists of projects do, and this tab remembers it for whoever reads them. */
const known = () =>
  userRecord(
    'colleagueMoments',
    (stored) => (isRecord(stored) ? (stored as Record<number, Places | undefined>) : {}),
    { inTab: true },
  );

export function noteColleagueMoments(
  momentIds: readonly number[],
  { access, projectId }: { access: ColleagueAccess; projectId: string },
): void {
  const { read, write } = known();
  const before = read();
  const noted = momentIds.map((id) => [id, { ...before[id], [projectId]: access }]);
  write({ ...before, ...Object.fromEntries(noted) });
}

const accessOf = ({ role }: Pick<ProjectRecord, 'role'>): ColleagueAccess =>
  canEditProject(role) ? 'edit' : 'read';

/** Reads a part of a project's moments, and remembers which of them are the user's own, and which are others'. */
export async function readProjectMoments(
  { project_id, name, role }: Pick<ProjectRecord, 'project_id' | 'name' | 'role'>,
  pageToken?: string,
) {
  const page = await projectApi.listProjectMoments(project_id, pageToken);
  const userId = String(currentUserId());
  const access = accessOf({ role });
  const others = page.items.filter(({ linked_by }) =>
    linked_by ? linked_by.user_id !== userId : access === 'read',
  );
  noteColleagueMoments(
    others.map(({ moment_id }) => moment_id),
    { access, projectId: project_id },
  );
  const own = page.items
    .filter(({ linked_by }) => linked_by?.user_id === userId)
    .map(({ moment_id }) => moment_id);
  const isWhole = !pageToken && !page.next_page_token;
  noteOwnRecordings({ id: project_id, name }, (before) => (isWhole ? own : [...before, ...own]));
  return page;
}

/** The browser must have connections left for the recording that may be about to begin. */
const searchesAtOnce = 4;

/** Looks through the projects for whoever has opened a moment by its address and seen none of their lists. */
export const useProjectSearch = createSessionStore(
  () => ({ searches: 0 }),
  (set, _get, signal) => {
    /** How many moments each project had when it was looked through: colleagues go on adding some. */
    const counts = new Map<string, number>();
    const search = singleFlight(async () => {
      const projects = await collectAllPages((token) => projectApi.listProjects('all', token));
      const inTurn = limitConcurrency(searchesAtOnce);
      const look = async (project: ProjectRecord) => {
        const { project_id: id, linked_moment_count: count } = project;
        if (signal.aborted || count === (counts.get(id) ?? 0)) return;
        await collectAllPages((token) => readProjectMoments(project, token));
        counts.set(id, count);
      };
      await Promise.all(projects.map((project) => inTurn(() => look(project))));
    });
    async function findColleagueMoments(): Promise<void> {
      // Without an answer it counts as the user's own, and the service has the last word.
      await search().catch(() => {});
      set(({ searches }) => ({ searches: searches + 1 }));
    }
    return {
      findColleagueMoments,

      /** The same for whoever must know what all projects hold now: fails where they were not looked through. */
      searchProjects(): Promise<void> {
        // One may hold as many as before, but others.
        counts.clear();
        return search();
      },

      /** Somebody may have given the user another role in its projects since, or taken them out of one. */
      async refreshColleagueAccess(momentId: number): Promise<void> {
        const ids = Object.keys(known().read()[momentId] ?? {}).filter(Boolean);
        const projects = await Promise.all(
          ids.map((id) =>
            projectApi.getProject(id).catch((failure: unknown) => {
              if (!isProjectGone(failure)) throw failure;
            }),
          ),
        );
        const places = projects.flatMap((project) =>
          project ? [[project.project_id, accessOf(project)] as const] : [],
        );
        if (signal.aborted) return;
        // A colleague's moment never becomes the user's own, but it may be in another project by now.
        if (places.length === 0) return findColleagueMoments();
        const { read, write } = known();
        write({ ...read(), [momentId]: Object.fromEntries(places) });
        set(({ searches }) => ({ searches: searches + 1 }));
      },
    };
  },
);

/** Nothing for the user's own moments. */
export function colleagueAccess(momentId: number): ColleagueAccess | undefined {
  const found = Object.values(known().read()[momentId] ?? {});
  return found.includes('edit') ? 'edit' : found[0];
}

/** The same for a moment that is shown, also when the search finds it only then. */
export const useColleagueAccess = (momentId = 0): ColleagueAccess | undefined =>
  useProjectSearch(() => colleagueAccess(momentId));
