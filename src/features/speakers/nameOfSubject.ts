import { isNameless } from '#ui/environment/speakerLabel.ts';

/** Who is the user has the user's name, unless somebody has named them. Taken back, it gives way to the one before. */
export function nameOfSubject(
  subject: 'self' | 'other',
  name: string,
  nameBefore: string,
  ownName: string,
): string {
  if (subject === 'self') return ownName && isNameless(name) ? ownName : name;
  return name === ownName ? nameBefore : name;
}

/** Whether the user may bear a name that a speaker gets. "Sam" may have become "Samuel", but not "Anna". */
export function isOwnName(name: string, nameBefore: string, ownName: string): boolean {
  const known = [nameBefore, ownName].filter((each) => !isNameless(each));
  if (isNameless(name) || known.length === 0) return true;
  const words = name.toLowerCase();
  return known
    .map((each) => each.toLowerCase())
    .some((each) => each.includes(words) || words.includes(each));
}
