import type { ProjectRecord } from './records.ts';

/** Whether people other than the user are members of a project. Also true if the project isn't known. */
export const hasOtherMembers = (project?: ProjectRecord): boolean => project?.member_count !== 1;
