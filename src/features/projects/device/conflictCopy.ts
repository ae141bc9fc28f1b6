/** "docs/plan.md" as "docs/plan (label).md". Names such as ".env" have no ending. */
export function conflictCopyName(path: string, label: string, number = 1): string {
  const folder = path.slice(0, path.lastIndexOf('/') + 1);
  const name = path.slice(folder.length);
  const dot = name.lastIndexOf('.');
  const stem = dot > 0 ? name.slice(0, dot) : name;
  return `${folder}${stem} (${label}${number > 1 ? ` ${number}` : ''})${name.slice(stem.length)}`;
}

/** The first name of a copy that is free. */
export async function findFreeCopy(
  path: string,
  label: string,
  isFree: (copy: string) => Promise<boolean>,
): Promise<string | undefined> {
  for (let number = 1; number <= 999; number += 1) {
    const copy = conflictCopyName(path, label, number);
    if (await isFree(copy)) return copy;
  }
  return undefined;
}

/** Whether a file bears the name of a copy of the other, in whatever language it was made. */
export function isConflictCopy(copy: string, path: string): boolean {
  const [before, after] = conflictCopyName(path, '\0').split('\0') as [string, string];
  return copy.startsWith(before) && copy.endsWith(after);
}
