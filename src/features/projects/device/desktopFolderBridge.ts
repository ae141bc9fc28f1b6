import type { DesktopPlugins, DesktopWorkspace } from '#hosts/desktop/contract.ts';
import type { LocalToolOutcome, LocalToolRequest, LocalToolName } from './localTools.ts';
import type { ProjectBinding, ProjectsBridge } from './folderContract.ts';
import { localToolLimits, runLocalTool } from './runLocalTool.ts';
import { createSyncBridge, notBound } from './desktopFolderSync.ts';

/** Whether the shell accepts the project's id as a tag. The tag marks the folder that belongs to the project. */
const isTag = (projectId: unknown): projectId is string =>
  typeof projectId === 'string' && /^[^\s\0/\\]{1,64}$/.test(projectId);

const toBinding = (folder: DesktopWorkspace): ProjectBinding => ({
  projectId: folder.tag ?? '',
  folderName: folder.name,
  boundAt: folder.createdAt,
  scriptsAllowed: folder.scriptsAllowed,
});

/**
 * Returns the ignore rules that the shell accepts, without duplicates. A Mac may store an accent as a separate
 * character, so each rule is added in both Unicode forms. They come last, so that the limit never removes a typed rule.
 */
export function normalizeIgnoreRules(rules: readonly unknown[]): string[] {
  const { ignoreRulesMax, ignoreRuleMaxLength } = localToolLimits;
  const texts = rules.flatMap((rule) => (typeof rule === 'string' ? [rule.trim()] : []));
  const forms = texts.flatMap((rule) => [rule.normalize('NFC'), rule.normalize('NFD')]);
  const taken = [...texts, ...forms].filter((rule) => rule && rule.length <= ignoreRuleMaxLength);
  return [...new Set(taken)].slice(0, ignoreRulesMax);
}

/** Creates the access to project folders from the plugins of the desktop shell. */
export function createDesktopFolderBridge(
  workspace: DesktopPlugins['Workspace'],
  extract?: DesktopPlugins['TextExtract'],
): Required<ProjectsBridge> {
  const foldersOf = async (projectId: string) =>
    isTag(projectId)
      ? (await workspace.list()).workspaces.filter(({ tag }) => tag === projectId)
      : [];

  /** Returns the id of the project's folder. If several folders have the project's tag, the newest is used. */
  async function findFolder(projectId: string): Promise<string | undefined> {
    const folders = await foldersOf(projectId);
    const newest = folders.toSorted((one, other) => other.createdAt - one.createdAt);
    return newest[0]?.workspaceId;
  }

  async function release(folders: DesktopWorkspace[]): Promise<boolean> {
    let isReleased = false;
    for (const { workspaceId } of folders)
      isReleased = (await workspace.release({ workspaceId })).released || isReleased;
    return isReleased;
  }

  async function toolCall(request: LocalToolRequest): Promise<LocalToolOutcome> {
    const workspaceId = await findFolder(request.projectId);
    return workspaceId ? runLocalTool({ workspace, extract, workspaceId }, request) : notBound();
  }
  const callAs = <Name extends LocalToolName>(request: Extract<LocalToolRequest, { tool: Name }>) =>
    toolCall(request) as Promise<LocalToolOutcome<Name>>;

  const findPicked = async (selectionId: string) =>
    (await workspace.list()).workspaces.find(
      ({ workspaceId, tag }) => workspaceId === selectionId && !tag,
    );

  async function tagPicked(workspaceId: string, tag: string, rules: string[]) {
    if (!(await findPicked(workspaceId))) return undefined;
    await workspace.setIgnore({ workspaceId, rules });
    return (await workspace.setTag({ workspaceId, tag })).workspace;
  }

  return {
    tools: ['list_files', 'search', 'read_file', 'write_file', 'apply_edit', 'run_script'],
    device: () => workspace.identity(),
    async pickFolder() {
      const { workspace: picked } = await workspace.pick({});
      return picked && { selectionId: picked.workspaceId, folderName: picked.name };
    },
    async releaseFolder(selectionId) {
      const picked = await findPicked(selectionId);
      return picked !== undefined && release([picked]);
    },
    async bindFolder(projectId, ignoreRules, selectionId) {
      if (!isTag(projectId)) return undefined;
      const ignore = normalizeIgnoreRules(ignoreRules);
      const bound = selectionId
        ? await tagPicked(selectionId, projectId, ignore)
        : (await workspace.pick({ tag: projectId, ignore })).workspace;
      if (!bound) return undefined;
      const earlier = await foldersOf(projectId);
      await release(earlier.filter(({ workspaceId }) => workspaceId !== bound.workspaceId));
      return toBinding(bound);
    },
    unbind: async (projectId) => release(await foldersOf(projectId)),
    async bindings() {
      const newest = new Map<string, DesktopWorkspace>();
      for (const folder of (await workspace.list()).workspaces) {
        const newestOfTag = newest.get(folder.tag ?? '');
        if (isTag(folder.tag) && (!newestOfTag || folder.createdAt > newestOfTag.createdAt))
          newest.set(folder.tag, folder);
      }
      return [...newest.values()].map(toBinding);
    },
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
