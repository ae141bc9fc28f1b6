import { isDesktopHost } from '#hosts/facts.ts';
import { lazyPart } from '#ui/page/lazyPart.tsx';
import type { FolderImportProps } from './FolderImport.tsx';

const FolderImport = lazyPart(
  'folder-import',
  async () => (await import('./FolderImport.tsx')).FolderImport,
);

/**
 * Shows a button that creates a project from a folder on this computer. Renders nothing in a browser, which can't
 * access folders.
 */
export const LocalProjectImport = (props: FolderImportProps) =>
  isDesktopHost() && <FolderImport {...props} />;
