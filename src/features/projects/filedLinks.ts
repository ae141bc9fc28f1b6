import { isRecord } from '#base/isRecord.ts';
import { userRecord } from '#transport/session/userStorage.ts';
import { isProject } from './recordingProjects.ts';
import type { ProjectReference } from './records.ts';

/** A recording that has to be added to a project. */
export interface RecordingProjectLink {
  project: ProjectReference;
  momentId: number;
}

export const linkKey = ({ project, momentId }: RecordingProjectLink): string =>
  `${project.id}:${momentId}`;

const isLink = (value: unknown): value is RecordingProjectLink =>
  isRecord(value) &&
  Number.isSafeInteger(value.momentId) &&
  (value.momentId as number) > 0 &&
  isProject(value.project);

/** Recordings of a user that still have to be added to a project. They stay stored after a reload or a sign-out. */
export const waitingLinks = (userId?: number) =>
  userRecord('projectLinks', (stored) => (Array.isArray(stored) ? stored.filter(isLink) : []), {
    userId,
  });

/** The number of keys to keep. There are never more unfinished recordings than this. */
const mostFiled = 100;

/**
 * Keys of the recordings that were already added to a project. If the user removes a recording from its project later,
 * it isn't added again.
 */
export function filedLinks(userId?: number) {
  const { read, write } = userRecord(
    'filedLinks',
    (stored) => (Array.isArray(stored) ? stored.filter((key) => typeof key === 'string') : []),
    { userId },
  );
  return {
    has: (key: string) => read().includes(key),
    add: (key: string) => write([...read(), key].slice(-mostFiled)),
  };
}

/**
 * Records that the user has removed recordings from a project, so that a waiting or repeated request doesn't add them
 * again.
 */
export function noteTakenOut(project: ProjectReference, momentIds: readonly number[]): void {
  const waiting = waitingLinks();
  const filed = filedLinks();
  const keys = new Set(momentIds.map((momentId) => linkKey({ project, momentId })));
  waiting.write(waiting.read().filter((link) => !keys.has(linkKey(link))));
  for (const key of keys) if (!filed.has(key)) filed.add(key);
}
