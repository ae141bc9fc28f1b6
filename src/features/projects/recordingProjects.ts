import { isRecord } from '#base/isRecord.ts';
import { userRecord } from '#transport/session/userStorage.ts';
import type { ProjectReference } from './records.ts';

interface RecordingProject {
  recordingKey: string;
  project: ProjectReference;
}

const isOne = (value: unknown): value is RecordingProject =>
  isRecord(value) && typeof value.recordingKey === 'string' && isProject(value.project);

export const isProject = (value: unknown): value is ProjectReference =>
  isRecord(value) && typeof value.id === 'string' && typeof value.name === 'string';

/** The number of recordings to remember. A lost page never leaves more unfinished recordings than this. */
const maxStored = 20;

/**
 * The projects of a user's latest recordings. They are stored so that another page can continue a recording for the
 * same project.
 */
export function recordingProjects(userId: number) {
  const stored = userRecord(
    'recordingProjects',
    (value) => (Array.isArray(value) ? value.filter(isOne) : []),
    { userId },
  );
  return {
    find: (recordingKey: string): ProjectReference | undefined =>
      stored.read().find((each) => each.recordingKey === recordingKey)?.project,
    remember(recordingKey: string, project: ProjectReference): void {
      const others = stored.read().filter((each) => each.recordingKey !== recordingKey);
      stored.write([{ recordingKey, project }, ...others].slice(0, maxStored));
    },
    forget: (recordingKey: string): void =>
      stored.write(stored.read().filter((each) => each.recordingKey !== recordingKey)),
    forgetProject: (projectId: string): void =>
      stored.write(stored.read().filter(({ project }) => project.id !== projectId)),
  };
}
