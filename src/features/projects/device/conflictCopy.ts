/** Returns the name of a conflict copy, such as "docs/plan (label).md" for "docs/plan.md". */
export function conflictCopyName(path: string, label: string, number = 1): string {
  const folder = path.slice(0, path.lastIndexOf('/') + 1);
  const name = path.slice(folder.length);
  const dot = name.lastIndexOf('.');
  const stem = dot > 0 ? name.slice(0, dot) : name;
  return `${folder}${stem} (${label}${number > 1 ? ` ${number}` : ''})${name.slice(stem.length)}`;
}

/** Returns the first free name for a conflict copy. Undefined if all names are taken. */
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

/** Whether the first path has the name of a conflict copy of the second path. The label may be in any language. */
export function isConflictCopy(copy: string, path: string): boolean {
  const [before, after] = conflictCopyName(path, '\0').split('\0') as [string, string];
  return copy.startsWith(before) && copy.endsWith(after);
}
