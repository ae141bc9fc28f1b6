import { normalizeSearchText } from '#i18n/normalizeSearchText.ts';
import type { Skill } from '../../settings/records.ts';

/** Returns the skills that match the query. Skills whose name begins with the query come first. */
export function rankSkills(skills: readonly Skill[], query: string): Skill[] {
  const normalizedQuery = normalizeSearchText(query);
  const beginsWith = ({ name }: Skill) => name.toLowerCase().startsWith(normalizedQuery);
  const contains = ({ name, title }: Skill) =>
    name.toLowerCase().includes(normalizedQuery) ||
    normalizeSearchText(title).includes(normalizedQuery);
  return [
    ...skills.filter(beginsWith),
    ...skills.filter((skill) => !beginsWith(skill) && contains(skill)),
  ];
}

/** Returns the text after a slash at the start of the draft, or undefined for any other draft. */
export const skillQuery = (draft: string): string | undefined =>
  /^[/／]([^\s/／]*)$/.exec(draft)?.[1];

/** Whether the draft begins with a slash, with which the user calls a skill. */
export const callsSkill = (draft: string): boolean => /^[/／]/.test(draft);
