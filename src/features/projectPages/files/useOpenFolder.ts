import { useState } from 'react';

/** Where the user is among the files of one source. */
export function useOpenFolder() {
  const [path, setPath] = useState('');
  const [openPath, openFile] = useState<string>();
  return {
    path,
    open(folder: string): void {
      openFile(undefined);
      setPath(folder);
    },
    /** The file that is shown beside the list. */
    openPath,
    openFile,
  };
}
