import '#base/unbuilt.ts';

export interface RecordingImportButtonProps {
  disabled?: boolean;
  /** True once the file was accepted. */
  onImport: (file: File) => Promise<boolean>;
}

/** Takes a recording that was made elsewhere. */
export const RecordingImportButton = (_props: RecordingImportButtonProps): null => null;
