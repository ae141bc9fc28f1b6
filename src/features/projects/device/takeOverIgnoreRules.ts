import { useProjectStore } from '../projectStore.ts';
import { getProjectsBridge } from './projectsBridge.ts';

/** Leaves out of the folder what the project leaves out by now. Somebody may have changed that on another computer. */
export async function takeOverIgnoreRules(projectId: string): Promise<void> {
  const { ignore_rules } = await useProjectStore.getState().fetchProject(projectId);
  await getProjectsBridge()?.setIgnoreRules(projectId, ignore_rules);
}
