const partsOf = (path: string) => path.split(/[/\\]/);

/** Whether the path stays below the project's folder. */
export const isBelow = (path: string): boolean =>
  partsOf(path).every((name) => !['', '.', '..'].includes(name) && !name.includes('\0'));

/** What systems and Word put into folders by themselves. It is no text of anybody. */
const ofSystem = /^(\.DS_Store|Thumbs\.db|desktop\.ini|~WR[A-Z](\d+|\{.+\})\.tmp)$/i;

/** What office programs put beside a document for as long as somebody has it open: it keeps others from writing there. */
const ofOpenDocument = /^(~\$.*|\.~lock\..*#)$/;

/**
 * What a version control keeps in a folder: it can name commands that run there. Windows takes other names for the same,
 * such as ".git." and "git~1".
 */
const ofVersionControl = /^(\.git|git~\d+|\.hg|\.svn)[. ]*(:.*)?$/i;

/** Whether a file only says that somebody has the document beside it open. */
export const isDocumentLock = (path: string): boolean => ofOpenDocument.test(partsOf(path).at(-1)!);

/** Whether a file of a project belongs to one computer and goes to no other. */
export function isLocalFile(path: string): boolean {
  const names = partsOf(path);
  return (
    ofSystem.test(names.at(-1)!) ||
    isDocumentLock(path) ||
    names.some((name) => ofVersionControl.test(name))
  );
}
