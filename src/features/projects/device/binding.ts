import '#base/unbuilt.ts';
import type { ProjectRecord } from '../records.ts';
import type { ProjectBinding } from './projectsBridge.ts';

/**
 * Gives the project a folder on this computer: the picked one, or one that the user picks now. Nothing when none was
 * bound. A refusal of the service reaches the caller.
 */
export const bindProjectFolder = async (
  _project: Pick<ProjectRecord, 'project_id' | 'ignore_rules'>,
  _selectionId?: string,
): Promise<ProjectBinding | undefined> => undefined;

/** Lets go of the project's folder, and tells the service. */
export const removeThisDevice = async (_projectId: string): Promise<void> => undefined;

/** Lets go of the folder of a project that the user no longer has. */
export const unbindProjectFolder = async (_projectId: string): Promise<void> => undefined;

/** Leaves out of the folder what the project's rules leave out. */
export const applyIgnoreRules = async (
  _projectId: string,
  _rules: readonly string[],
): Promise<void> => undefined;

/** Whether the folder now has the wanted value. */
export const setProjectScriptsAllowed = async (
  _projectId: string,
  _allowed: boolean,
): Promise<boolean> => false;
