import '#base/unbuilt.ts';

export interface LocalProjectImportProps {
  /** An icon button, for the head of a list. */
  compact?: boolean;
  /** A row of the sidebar. */
  row?: boolean;
}

/** Makes a project out of a folder on this computer; draws nothing where the client cannot reach folders. */
export const LocalProjectImport = (_props: LocalProjectImportProps): null => null;
