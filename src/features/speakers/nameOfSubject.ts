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
