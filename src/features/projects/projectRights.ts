/*
 * Derives edit and owner rights from a project role; without a role, both are false.
 */
import type { ProjectRole } from './records.ts';

export const canEditProject = (role?: ProjectRole): boolean =>
  role === 'owner' || role === 'editor';

export const isProjectOwner = (role?: ProjectRole): boolean => role === 'owner';
