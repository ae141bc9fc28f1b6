/*
 * Renders a placeholder for the project whose id is in the route. The name is undefined when the
 * lookup finds no project.
 */
import '#base/unbuilt.ts';
import { useParams } from 'react-router';
import { NotBuiltPage } from '#ui/page/NotBuiltPage.tsx';
import { useProjectStore } from '../projectStore.ts';

export default function ProjectDetailPage() {
  const { projectId } = useParams();
  const project = useProjectStore(({ scopes }) =>
    scopes.all.items?.find(({ project_id }) => project_id === projectId),
  );
  return <NotBuiltPage name={project?.name} />;
}
