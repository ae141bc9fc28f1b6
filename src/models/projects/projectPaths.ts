const partsOf = (path: string) => path.split(/[/\\]/);

/** Whether the path stays below the project's folder. */
export const isBelow = (path: string): boolean =>
  partsOf(path).every((name) => !['', '.', '..'].includes(name) && !name.includes('\0'));

/** What systems and Word put into folders by themselves. It is no text of anybody. */
const ofSystem = /^(\.DS_Store|\._.*|Thumbs\.db|desktop\.ini|~WR[A-Z](\d+|\{.+\})\.tmp)$/i;

/** What a Mac leaves in the place of a file that it has moved out to its own cloud. */
const ofMovedFile = /^\.(.+)\.icloud$/;

/** What office programs put beside a document for as long as somebody has it open: it keeps others from writing there. */
const ofOpenDocument = /^(~\$.*|\.~lock\..*#)$/;

/**
 * What a version control keeps in a folder: it can name commands that run there. Windows takes other names for the same,
 * such as ".git." and "git~1".
 */
const ofVersionControl = /^(\.git|git~\d+|\.hg|\.svn)[. ]*(:.*)?$/i;

/** Whether a file only says that somebody has the document beside it open. */
export const isDocumentLock = (path: string): boolean => ofOpenDocument.test(partsOf(path).at(-1)!);

/** The names that such files have beside a document: Word leaves out up to two of its first letters. */
export function documentLocksOf(path: string): string[] {
  const folder = path.slice(0, path.lastIndexOf('/') + 1);
  const name = path.slice(folder.length);
  const ofWord = [0, 1, 2].map((letters) => `~$${name.slice(letters)}`);
  return [`.~lock.${name}#`, ...ofWord].map((lock) => folder + lock);
}

/** The path of the file that was moved out, if that is what the given one tells. */
export function movedFileOf(path: string): string | undefined {
  const folder = path.slice(0, path.lastIndexOf('/') + 1);
  const name = ofMovedFile.exec(path.slice(folder.length))?.[1];
  return name && folder + name;
}

/** Whether a file of a project belongs to one computer and goes to no other. */
export function isLocalFile(path: string): boolean {
  const names = partsOf(path);
  return (
    ofSystem.test(names.at(-1)!) ||
    ofMovedFile.test(names.at(-1)!) ||
    isDocumentLock(path) ||
    names.some((name) => ofVersionControl.test(name))
  );
}
