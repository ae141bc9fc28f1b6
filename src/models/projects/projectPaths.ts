/** Whether the path stays below the project's folder. */
export const isBelow = (path: string): boolean =>
  path.split(/[/\\]/).every((name) => !['', '.', '..'].includes(name) && !name.includes('\0'));

/** What systems put into folders by themselves. It is no text of anybody. */
const ofSystem = /^(\.DS_Store|Thumbs\.db|desktop\.ini)$/i;

/**
 * What a version control keeps in a folder: it can name commands that run there. Windows takes other names for the same,
 * such as ".git." and "git~1".
 */
const ofVersionControl = /^(\.git|git~\d+|\.hg|\.svn)[. ]*(:.*)?$/i;

/** Whether a file of a project belongs to one computer and goes to no other. */
export function isLocalFile(path: string): boolean {
  const names = path.split(/[/\\]/);
  return ofSystem.test(names.at(-1)!) || names.some((name) => ofVersionControl.test(name));
}
