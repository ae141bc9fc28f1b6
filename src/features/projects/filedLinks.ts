import { isRecord } from '#base/isRecord.ts';
import { userRecord } from '#transport/session/userStorage.ts';
import { isProject } from './recordingProjects.ts';
import type { ProjectReference } from './records.ts';

/** A recording that is to be filed in a project. */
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

/** What waits to be filed for a user, also after a reload or a sign-out. */
export const waitingLinks = (userId?: number) =>
  userRecord('projectLinks', (stored) => (Array.isArray(stored) ? stored.filter(isLink) : []), {
    userId,
  });

/** More than anybody may go on with. */
const mostFiled = 100;

/** What was filed for a user, by its key. Whoever has taken it out of its project since does not find it there again. */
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

/** Notes that a user has taken recordings out of a project: what was lost on their way there brings none back. */
export function noteTakenOut(project: ProjectReference, momentIds: readonly number[]): void {
  const waiting = waitingLinks();
  const filed = filedLinks();
  const keys = new Set(momentIds.map((momentId) => linkKey({ project, momentId })));
  waiting.write(waiting.read().filter((link) => !keys.has(linkKey(link))));
  for (const key of keys) if (!filed.has(key)) filed.add(key);
}
