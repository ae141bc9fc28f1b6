import { useProjectStore } from '../projectStore.ts';
import { getProjectsBridge } from './projectsBridge.ts';

/**
 * Applies the project's current ignore rules to its folder. Another member may have changed the rules on another
 * computer.
 */
export async function takeOverIgnoreRules(projectId: string): Promise<void> {
  const { ignore_rules } = await useProjectStore.getState().fetchProject(projectId);
  await getProjectsBridge()?.setIgnoreRules(projectId, ignore_rules);
}
