import type { ProjectRecord } from '#features/projects/records.ts';

/** What a project's address can name. The threads have a page of their own. */
export const projectTabNames = [
  'overview',
  'meetings',
  'files',
  'members',
  'chat',
  'settings',
] as const;

export type ProjectTabName = Exclude<(typeof projectTabNames)[number], 'chat'>;

export interface ProjectTabProps {
  project: ProjectRecord;
  reload: () => Promise<void>;
}
