import { normalizeSearchText } from '#i18n/normalizeSearchText.ts';
import type { Skill } from '../../settings/records.ts';

/** The skills that fit what the user typed: first those that are called so, then those that contain it. */
export function rankSkills(skills: readonly Skill[], query: string): Skill[] {
  const wanted = normalizeSearchText(query);
  const beginsWith = ({ name }: Skill) => name.toLowerCase().startsWith(wanted);
  const contains = ({ name, title }: Skill) =>
    name.toLowerCase().includes(wanted) || normalizeSearchText(title).includes(wanted);
  return [
    ...skills.filter(beginsWith),
    ...skills.filter((skill) => !beginsWith(skill) && contains(skill)),
  ];
}

/** What the user types after a slash that begins the draft; nothing for any other draft. */
export const skillQuery = (draft: string): string | undefined =>
  /^[/／]([^\s/／]*)$/.exec(draft)?.[1];

/** Whether the draft begins with a slash, whatever follows. */
export const callsSkill = (draft: string): boolean => /^[/／]/.test(draft);
