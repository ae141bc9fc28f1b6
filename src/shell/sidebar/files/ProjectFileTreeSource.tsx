import { useDesktopProjectStore } from '#features/projects/device/desktopProjectStore.ts';
import { getProjectsBridge } from '#features/projects/device/projectsBridge.ts';
import { ProjectFileTree } from './ProjectFileTree.tsx';

interface ProjectFileTreeSourceProps {
  projectId: string;
  enabled: boolean;
  /** Changes with the rules of what the project leaves out. */
  rulesKey: string;
}

/** Shows the project's folder where this computer has one, else its copy in the cloud. */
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
