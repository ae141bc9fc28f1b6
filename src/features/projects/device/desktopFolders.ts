import type { DesktopPlugins, DesktopWorkspace } from '#hosts/desktop/contract.ts';
import type { ProjectBinding, ProjectsBridge } from './folderContract.ts';
import { localToolLimits } from './runLocalTool.ts';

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

type FolderMethods = 'bindings' | 'pickFolder' | 'releaseFolder' | 'bindFolder' | 'unbind';

interface DesktopFolders extends Required<Pick<ProjectsBridge, FolderMethods>> {
  /** Returns the id of the project's folder in the shell. */
  findFolder(projectId: string): Promise<string | undefined>;
}

/** Creates the functions that find, bind and release the folders of projects. */
export function createDesktopFolders(workspace: DesktopPlugins['Workspace']): DesktopFolders {
  const list = async () => (await workspace.list()).workspaces;

  /** Returns the folder of each project, by project id. If several folders have the same tag, the newest is used. */
  async function boundFolders(): Promise<Map<unknown, DesktopWorkspace>> {
    const folders = (await list()).filter(({ tag }) => isTag(tag));
    const oldestFirst = folders.toSorted((one, other) => one.createdAt - other.createdAt);
    return new Map(oldestFirst.map((folder) => [folder.tag, folder]));
  }

  /** Releases all folders that match. Returns whether there were any. */
  async function release(matches: (folder: DesktopWorkspace) => boolean): Promise<boolean> {
    let isReleased = false;
    for (const { workspaceId } of (await list()).filter(matches))
      isReleased = (await workspace.release({ workspaceId })).released || isReleased;
    return isReleased;
  }

  /** Whether the user has picked this folder, and it doesn't belong to a project yet. */
  const isPicked = ({ workspaceId, tag }: DesktopWorkspace, selectionId: string) =>
    workspaceId === selectionId && !tag;

  async function bindPicked(workspaceId: string, tag: string, rules: string[]) {
    if (!(await list()).some((folder) => isPicked(folder, workspaceId))) return undefined;
    await workspace.setIgnore({ workspaceId, rules });
    return (await workspace.setTag({ workspaceId, tag })).workspace;
  }

  return {
    findFolder: async (projectId) => (await boundFolders()).get(projectId)?.workspaceId,
    bindings: async () => [...(await boundFolders()).values()].map(toBinding),
    async pickFolder() {
      const { workspace: picked } = await workspace.pick({});
      return picked && { selectionId: picked.workspaceId, folderName: picked.name };
    },
    releaseFolder: (selectionId) => release((folder) => isPicked(folder, selectionId)),
    async bindFolder(projectId, ignoreRules, selectionId) {
      if (!isTag(projectId)) return undefined;
      const ignore = normalizeIgnoreRules(ignoreRules);
      const bound = selectionId
        ? await bindPicked(selectionId, projectId, ignore)
        : (await workspace.pick({ tag: projectId, ignore })).workspace;
      if (!bound) return undefined;
      await release(
        ({ workspaceId, tag }) => tag === projectId && workspaceId !== bound.workspaceId,
      );
      return toBinding(bound);
    },
    unbind: (projectId) => release(({ tag }) => isTag(tag) && tag === projectId),
  };
}
