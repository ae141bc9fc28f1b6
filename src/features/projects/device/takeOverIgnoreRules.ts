import { useProjectStore } from '../projectStore.ts';
import { getProjectsBridge } from './projectsBridge.ts';

/**
 * Applies the project's current ignore rules to its folder, and returns them. Another member may have changed the rules
 * on another computer.
 */
export async function takeOverIgnoreRules(projectId: string): Promise<string[]> {
  const { ignore_rules } = await useProjectStore.getState().fetchProject(projectId);
  await getProjectsBridge()?.setIgnoreRules(projectId, ignore_rules);
  return ignore_rules;
}
