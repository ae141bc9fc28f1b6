import type { ProjectRecord } from '#features/projects/records.ts';

/** Tabs that the URL of a project can name. The chat has a page of its own. */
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
