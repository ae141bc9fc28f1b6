const partsOf = (path: string) => path.split(/[/\\]/);

/** Whether the path stays within the project's folder. */
export const isBelow = (path: string): boolean =>
  partsOf(path).every((name) => !['', '.', '..'].includes(name) && !name.includes('\0'));

/** Files that operating systems and Word create automatically. They contain no work of the user. */
const ofSystem = /^(\.DS_Store|\._.*|Thumbs\.db|desktop\.ini|~WR[A-Z](\d+|\{.+\})\.tmp)$/i;

/** The placeholder that macOS leaves behind when it moves a file to iCloud. */
const ofMovedFile = /^\.(.+)\.icloud$/;

/** Lock files that office programs create next to an open document, to keep other users from editing the document. */
const ofOpenDocument = /^(~\$.*|\.~lock\..*#)$/;

/**
 * The folders of version control systems, whose settings can run commands. Windows accepts other names for the same
 * folder, such as ".git." and "git~1".
 */
const ofVersionControl = /^(\.git|git~\d+|\.hg|\.svn)[. ]*(:.*)?$/i;

/**
 * Returns the paths that the lock file of a document can have. Word omits up to two characters at the beginning of the
 * document's name.
 */
export function documentLocksOf(path: string): string[] {
  const folder = path.slice(0, path.lastIndexOf('/') + 1);
  const name = path.slice(folder.length);
  const ofWord = [0, 1, 2].map((letters) => `~$${name.slice(letters)}`);
  return [`.~lock.${name}#`, ...ofWord].map((lock) => folder + lock);
}

/** Returns the path of the file that was moved to iCloud, or undefined if `path` is not a placeholder. */
export function movedFileOf(path: string): string | undefined {
  const folder = path.slice(0, path.lastIndexOf('/') + 1);
  const name = ofMovedFile.exec(path.slice(folder.length))?.[1];
  return name && folder + name;
}

/** Whether a file of a project belongs to one computer, and must not be copied to others. */
export function isLocalFile(path: string): boolean {
  const names = partsOf(path);
  const fileName = names.at(-1)!;
  return (
    ofSystem.test(fileName) ||
    ofMovedFile.test(fileName) ||
    ofOpenDocument.test(fileName) ||
    names.some((name) => ofVersionControl.test(name))
  );
}
