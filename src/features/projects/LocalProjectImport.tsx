import { isDesktopHost } from '#hosts/facts.ts';
import { lazyPart } from '#ui/page/lazyPart.tsx';
import type { FolderImportProps } from './FolderImport.tsx';

const FolderImport = lazyPart(
  'folder-import',
  async () => (await import('./FolderImport.tsx')).FolderImport,
);

/** Makes a project out of a folder on this computer; draws nothing where the client cannot reach folders. */
export const LocalProjectImport = (props: FolderImportProps) =>
  isDesktopHost() && <FolderImport {...props} />;
