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

/**
 * The number of finished links to keep. They are needed only until their recordings are saved, and there are never more
 * unsaved recordings than this.
 */
const maxFinished = 100;

/** The links that this device stores for a user. They stay stored after a reload or a sign-out. */
export function storedLinks(userId?: number) {
  const waiting = userRecord(
    'projectLinks',
    (stored) => (Array.isArray(stored) ? stored.filter(isLink) : []),
    { userId },
  );
  const finishedKeys = userRecord(
    'filedLinks',
    (stored) => (Array.isArray(stored) ? stored.filter((key) => typeof key === 'string') : []),
    { userId },
  );
  const isFinished = (link: RecordingProjectLink) => finishedKeys.read().includes(linkKey(link));
  const remove = (link: RecordingProjectLink) =>
    waiting.write(waiting.read().filter((each) => linkKey(each) !== linkKey(link)));

  return {
    /** Returns the recordings that still have to be added to a project. */
    waiting: waiting.read,
    add: (link: RecordingProjectLink) => waiting.write([...waiting.read(), link]),
    remove,
    isFinished,
    /**
     * Removes a link, and remembers that its recording was added to the project. If the user removes the recording from
     * the project later, it isn't added again.
     */
    finish(link: RecordingProjectLink): void {
      remove(link);
      if (!isFinished(link))
        finishedKeys.write([...finishedKeys.read(), linkKey(link)].slice(-maxFinished));
    },
  };
}
