import { normalizeSearchText } from '#i18n/normalizeSearchText.ts';
import { isNameless } from '#ui/environment/speakerLabel.ts';

/**
 * Returns a speaker's name after the user has marked the speaker as themselves or as another person. The user's own
 * name replaces a generated name.
 */
export function nameOfSubject(
  subject: 'self' | 'other',
  name: string,
  nameBefore: string,
  ownName: string,
): string {
  if (subject === 'self') return ownName && isNameless(name) ? ownName : name;
  return name === ownName ? nameBefore : name;
}

const wordsOf = (name: string) => normalizeSearchText(name).replaceAll('-', ' ');

/** Returns the letters of a name, so that names with different accents, capitals, spaces or hyphens are equal. */
export const lettersOf = (name: string): string =>
  normalizeSearchText(name).replaceAll(/[\s-]/g, '');

/**
 * Whether the new name of a speaker can belong to the user. "Sam" may become "Samuel", but "Anna" is another person.
 */
export function isOwnName(name: string, nameBefore: string, ownName: string): boolean {
  const formerNames = [nameBefore, ownName].filter((each) => !isNameless(each));
  if (isNameless(name) || formerNames.length === 0) return true;
  const words = wordsOf(name);
  // Compare parts of names with their spaces. Otherwise "Leo" would be a part of "Kyle Olsen".
  return formerNames.some(
    (each) =>
      lettersOf(each) === lettersOf(name) ||
      wordsOf(each).includes(words) ||
      words.includes(wordsOf(each)),
  );
}
