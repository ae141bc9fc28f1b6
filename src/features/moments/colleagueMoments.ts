import { isRecord } from '#base/isRecord.ts';
import { projectApi } from '#features/projects/api.ts';
import { noteOwnRecordings } from '#features/projects/ownRecordings.ts';
import { canEditProject } from '#features/projects/projectRights.ts';
import type { ProjectRecord } from '#features/projects/records.ts';
import { collectAllPages } from '#transport/calls/pages.ts';
import { createSessionStore } from '#transport/session/sessionStore.ts';
import { ownRecord } from '#transport/session/ownRecords.ts';
import { currentUserId } from '#transport/session/currentUser.ts';

/** What may be done with the words of a colleague's moment. All else is up to whoever has made it. */
export type ColleagueAccess = 'read' | 'edit';

interface ColleagueMoment {
  access: ColleagueAccess;
  /** Where it was found. */
  projectId: string;
}

/** Nothing in a moment says whose it is. The lists of projects do, and this tab remembers it for whoever reads them. */
const known = () =>
  ownRecord(
    'colleagueMoments',
    (stored) => (isRecord(stored) ? (stored as Record<number, ColleagueMoment | undefined>) : {}),
    { inTab: true },
  );

export function noteColleagueMoments(momentIds: readonly number[], found: ColleagueMoment): void {
  const noted = Object.fromEntries(momentIds.map((id) => [id, found]));
  const { read, write } = known();
  write({ ...read(), ...noted });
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

/** Looks through the projects, once, for whoever has opened a moment by its address and seen none of their lists. */
export const useProjectSearch = createSessionStore(
  () => ({ searches: 0 }),
  (set, _get, signal) => {
    let search: Promise<void> | undefined;
    async function readAll(): Promise<void> {
      const projects = await collectAllPages((token) => projectApi.listProjects('all', token));
      for (const project of projects)
        if (project.linked_moment_count > 0 && !signal.aborted)
          await collectAllPages((token) => readProjectMoments(project, token));
    }
    return {
      async findColleagueMoments(): Promise<void> {
        // Without an answer it counts as the user's own, and the service has the last word.
        await (search ??= readAll().catch(() => void (search = undefined)));
        set(({ searches }) => ({ searches: searches + 1 }));
      },

      /** Somebody may have given the user another role in the project since. */
      async refreshColleagueAccess(momentId: number): Promise<void> {
        const found = known().read()[momentId];
        if (!found?.projectId) return;
        const project = await projectApi.getProject(found.projectId);
        if (signal.aborted) return;
        noteColleagueMoments([momentId], { ...found, access: accessOf(project) });
        set(({ searches }) => ({ searches: searches + 1 }));
      },
    };
  },
);

/** Nothing for the user's own moments. */
export const colleagueAccess = (momentId: number): ColleagueAccess | undefined =>
  known().read()[momentId]?.access;

/** The same for a moment that is shown, also when the search finds it only then. */
export const useColleagueAccess = (momentId = 0): ColleagueAccess | undefined =>
  useProjectSearch(() => colleagueAccess(momentId));
