import { create } from '#schema/runtime.ts';
import { ListProjectMomentsResponseSchema } from '#schema/vorlane/project/v1/project_moment_pb.ts';
import { Collection } from '../core/collection.ts';
import type { State } from '../core/state.ts';
import { hasEnded } from '../realtime/recordingState.ts';
import type { Store } from '../store.ts';
import { userOf, type OpenProject } from './access.ts';

/** Moments that are linked to each project, by project id. */
const linksIn = (state: State) =>
  new Collection(state, 'project_moments', ListProjectMomentsResponseSchema);

export const linksOf = (state: State, { owner, project }: OpenProject) =>
  linksIn(state).find(owner, project.projectId)?.moments ?? [];

/**
 * Returns the moments of a project with their current data. A recording may be linked before it has a title or a
 * length.
 */
export const linkedMoments = ({ state, collections }: Store, open: OpenProject, host?: string) =>
  linksOf(state, open).flatMap((link) => {
    const owner = collections.moments.ownerOf(link.momentId);
    if (owner === undefined) return [];
    const { title, occurredAt, durationSec } = collections.moments.get(
      owner,
      link.momentId,
    ).moment!;
    return [{ ...link, title, occurredAt, durationSec, linkedBy: userOf(state, owner, host) }];
  });

export const unlinkAll = (state: State, { owner, project }: OpenProject) =>
  linksIn(state).delete(owner, project.projectId);

export const putLinks = (
  state: State,
  { owner, project }: OpenProject,
  moments: ReturnType<typeof linksOf>,
) =>
  linksIn(state).put(
    owner,
    project.projectId,
    create(ListProjectMomentsResponseSchema, { moments }),
  );

export function unlinkSome(state: State, open: OpenProject, ids: ReadonlySet<bigint>): void {
  const others = linksOf(state, open).filter(({ momentId }) => !ids.has(momentId));
  putLinks(state, open, others);
}

/** Removes a former member's running recordings from the project, so that the other members can't listen any longer. */
export function unlinkRunning({ state, collections }: Store, open: OpenProject, uid: number): void {
  const running = collections.recordings.of(uid).filter(({ snapshot }) => !hasEnded(snapshot!));
  unlinkSome(state, open, new Set(running.map(({ momentId }) => BigInt(momentId!))));
}
