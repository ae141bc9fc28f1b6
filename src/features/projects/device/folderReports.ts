import { projectApi } from '../api.ts';
import { patchProject } from '../patchProject.ts';
import { useDesktopProjectStore } from './desktopProjectStore.ts';
import { getProjectsBridge } from './projectsBridge.ts';
import { takeOverIgnoreRules } from './takeOverIgnoreRules.ts';

export const msBetweenReports = 600_000;

/** The time of the last report for each project. */
const reportedAt = new Map<string, number>();

export const forgetReport = (projectId: string): void => void reportedAt.delete(projectId);

export const forgetReports = (): void => reportedAt.clear();

/**
 * Reports the number and size of the files in the project's folder. Does nothing if the last report is recent, unless
 * `isChanged` is set.
 */
export async function reportFolder(projectId: string, { isChanged = false } = {}): Promise<void> {
  const bridge = getProjectsBridge();
  const { device } = useDesktopProjectStore.getState();
  const since = Date.now() - (reportedAt.get(projectId) ?? 0);
  if (!bridge || !device || (!isChanged && since < msBetweenReports)) return;
  reportedAt.set(projectId, Date.now());
  try {
    await takeOverIgnoreRules(projectId);
    const stats = await bridge.indexStats(projectId);
    if (!stats) return;
    const { fileCount: file_count, totalBytes: total_bytes } = stats;
    const index = { file_count, total_bytes };
    const usage = await projectApi.reportProjectLocalIndex(projectId, device.deviceId, index);
    patchProject(projectId, { usage });
  } catch {
    // Forget this failed report, so that the next call doesn't count it as recent.
    forgetReport(projectId);
  }
}
