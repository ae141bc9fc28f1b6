import { useDesktopProjectStore } from '#features/projects/device/desktopProjectStore.ts';
import { getProjectsBridge } from '#features/projects/device/projectsBridge.ts';
import { ProjectFileTree } from './ProjectFileTree.tsx';

interface ProjectFileTreeSourceProps {
  projectId: string;
  enabled: boolean;
  /** Changes with the project's ignore rules, so that the tree loads again. */
  rulesKey: string;
}

/** Shows the project's folder on this computer, or its copy in the cloud if there is no such folder. */
export function ProjectFileTreeSource({
  projectId,
  enabled,
  rulesKey,
}: ProjectFileTreeSourceProps) {
  const binding = useDesktopProjectStore(({ bindings }) => bindings[projectId]);
  const source = binding && getProjectsBridge() ? 'local' : 'cloud';
  return (
    <ProjectFileTree
      key={`${source} ${binding?.boundAt ?? 0} ${rulesKey}`}
      projectId={projectId}
      source={source}
      enabled={enabled}
    />
  );
}
