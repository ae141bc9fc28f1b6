import { useRevalidation } from '#ui/environment/revalidateOnReturn.ts';
import { useLoaded } from '#ui/status/useLoaded.ts';
import { useDesktopProjectStore } from '../device/desktopProjectStore.ts';
import { getProjectsBridge } from '../device/projectsBridge.ts';
import type { ReviewedFile } from '../records.ts';
import { type FileContent, readProjectFile } from './readProjectFile.ts';

/** Reads a file for whoever looks at it. To load it again is to read on. */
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
  // Others may have changed it. Whoever reads a long text part by part learns of it with the next part.
  useRevalidation(file.refresh, { canRefresh: () => file.value?.nextOffset === -1 });
  return { binding, isThere, file };
}
