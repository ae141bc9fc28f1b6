import { useRevalidation } from '#ui/environment/revalidateOnReturn.ts';
import { useLoaded } from '#ui/status/useLoaded.ts';
import { useDesktopProjectStore } from '../device/desktopProjectStore.ts';
import { getProjectsBridge } from '../device/projectsBridge.ts';
import type { ReviewedFile } from '../records.ts';
import { type FileContent, readProjectFile } from './readProjectFile.ts';

/** Loads a file of a project. `file.reload` loads the next part of a long text. */
export function useProjectFile({ projectId = '', ...place }: ReviewedFile) {
  const { path, source, versionId = '' } = place;
  const binding = useDesktopProjectStore(({ bindings }) => bindings[projectId]);
  const isThere =
    projectId !== '' &&
    (source === 'cloud' || (binding !== undefined && getProjectsBridge() !== undefined));
  const folder = source === 'local' ? binding?.boundAt : versionId;
  const subject = isThere ? `${projectId} ${source} ${folder} ${path}` : undefined;
  const file = useLoaded<FileContent>(subject, (_, before) =>
    readProjectFile({ projectId, ...place }, before),
  );
  // Other members may have changed the file. Don't refresh a long text that is read in parts, because loading the next
  // part also finds changes.
  useRevalidation(file.refresh, { canRefresh: () => file.value?.nextOffset === -1 });
  return { binding, isThere, file };
}
