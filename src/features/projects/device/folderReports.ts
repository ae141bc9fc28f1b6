import { projectApi } from '../api.ts';
import { patchProject } from '../patchProject.ts';
import { useDesktopProjectStore } from './desktopProjectStore.ts';
import { getProjectsBridge } from './projectsBridge.ts';
import { takeOverIgnoreRules } from './takeOverIgnoreRules.ts';

export const msBetweenReports = 600_000;

/** When the last report of each project began. */
const reportedAt = new Map<string, number>();

export const forgetReport = (projectId: string): void => void reportedAt.delete(projectId);

export const forgetReports = (): void => reportedAt.clear();

/** Tells the service how much the project's folder holds, unless it has just been told. */
export async function reportFolder(projectId: string, isNew = false): Promise<void> {
  const bridge = getProjectsBridge();
  const { device } = useDesktopProjectStore.getState();
  const since = Date.now() - (reportedAt.get(projectId) ?? 0);
  if (!bridge || !device || (!isNew && since < msBetweenReports)) return;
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
    // The next report tells it.
    forgetReport(projectId);
  }
}
