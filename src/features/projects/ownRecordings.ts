import { isRecord } from '#base/isRecord.ts';
import { userRecord } from '#transport/session/userStorage.ts';
import { isProject } from './recordingProjects.ts';
import type { ProjectReference } from './records.ts';

interface OwnRecordings {
  project: ProjectReference;
  momentIds: number[];
}

const isOne = (value: unknown): value is OwnRecordings =>
  isRecord(value) && isProject(value.project) && Array.isArray(value.momentIds);

/**
 * The user's own recordings in each project. This device stores them, because no request returns the projects of a
 * recording.
 */
const ownRecordings = () =>
  userRecord('ownRecordings', (value) => (Array.isArray(value) ? value.filter(isOne) : []));

/** Changes the stored list of the user's own recordings in a project. */
export function noteOwnRecordings(
  project: ProjectReference,
  change: (momentIds: number[]) => number[],
): void {
  const { read, write } = ownRecordings();
  const all = read();
  const place = all.findIndex((each) => each.project.id === project.id);
  const momentIds = [...new Set(change(all[place]?.momentIds ?? []))];
  const others = all.filter((_, index) => index !== place);
  write(momentIds.length > 0 ? [...others, { project, momentIds }] : others);
}

/** Returns the projects that contain one of the user's own recordings. */
export const projectsOfRecording = (momentId: number): ProjectReference[] =>
  ownRecordings()
    .read()
    .filter(({ momentIds }) => momentIds.includes(momentId))
    .map(({ project }) => project);
