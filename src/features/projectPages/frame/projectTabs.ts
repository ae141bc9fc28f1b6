import type { ProjectRecord } from '#features/projects/records.ts';

/** Names that can follow the project's id in the URL. Each names a tab, except for "chat", which has its own page. */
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
