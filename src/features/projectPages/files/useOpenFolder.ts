import { useState } from 'react';

/** Stores which folder and which file of a list are open. */
export function useOpenFolder() {
  const [path, setPath] = useState('');
  const [openPath, openFile] = useState<string>();
  return {
    path,
    open(folder: string): void {
      openFile(undefined);
      setPath(folder);
    },
    /** The path of the file that is open beside the list. */
    openPath,
    openFile,
  };
}
