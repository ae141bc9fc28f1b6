import type { DesktopPlugins } from '#hosts/desktop/contract.ts';
import { createDesktopFolders, normalizeIgnoreRules } from './desktopFolders.ts';
import { createSyncBridge, notBound } from './desktopFolderSync.ts';
import type { ProjectsBridge } from './folderContract.ts';
import type { LocalToolOutcome, LocalToolRequest, LocalToolName } from './localTools.ts';
import { runLocalTool } from './runLocalTool.ts';

/** Creates the access to project folders from the plugins of the desktop shell. */
export function createDesktopFolderBridge(
  workspace: DesktopPlugins['Workspace'],
  extract?: DesktopPlugins['TextExtract'],
): Required<ProjectsBridge> {
  const { findFolder, ...folders } = createDesktopFolders(workspace);

  async function toolCall(request: LocalToolRequest): Promise<LocalToolOutcome> {
    const workspaceId = await findFolder(request.projectId);
    return workspaceId ? runLocalTool({ workspace, extract, workspaceId }, request) : notBound();
  }
  const callAs = <Name extends LocalToolName>(request: Extract<LocalToolRequest, { tool: Name }>) =>
    toolCall(request) as Promise<LocalToolOutcome<Name>>;

  return {
    tools: ['list_files', 'search', 'read_file', 'write_file', 'apply_edit', 'run_script'],
    device: () => workspace.identity(),
    ...folders,
    async setIgnoreRules(projectId, rules) {
      const workspaceId = await findFolder(projectId);
      if (!workspaceId) return false;
      await workspace.setIgnore({ workspaceId, rules: normalizeIgnoreRules(rules) });
      return true;
    },
    listFiles: (projectId, args) => callAs({ projectId, tool: 'list_files', args }),
    search: (projectId, args) => callAs({ projectId, tool: 'search', args }),
    readFile: (projectId, args) => callAs({ projectId, tool: 'read_file', args }),
    async indexStats(projectId) {
      const workspaceId = await findFolder(projectId);
      if (!workspaceId) return undefined;
      return workspace.stats({ workspaceId }).catch(() => undefined);
    },
    toolCall,
    cancelToolCall: async (runId) => (await workspace.cancel({ runId })).cancelled,
    async setScriptsAllowed(projectId, allowed) {
      const workspaceId = await findFolder(projectId);
      if (!workspaceId) return false;
      const changed = await workspace.setScriptsAllowed({ workspaceId, allowed });
      return changed.workspace.scriptsAllowed === allowed;
    },
    sync: createSyncBridge(workspace, findFolder),
  };
}
