import type { Skill } from '../../settings/records.ts';

const plain = (text: string) => text.normalize('NFKC').toLowerCase();

/** The skills that fit what the user typed: first those that are called so, then those that contain it. */
export function rankSkills(skills: readonly Skill[], query: string): Skill[] {
  const wanted = plain(query);
  const beginsWith = ({ name }: Skill) => name.toLowerCase().startsWith(wanted);
  const contains = ({ name, title }: Skill) =>
    name.toLowerCase().includes(wanted) || plain(title).includes(wanted);
  return [
    ...skills.filter(beginsWith),
    ...skills.filter((skill) => !beginsWith(skill) && contains(skill)),
  ];
}

/** What the user types after a slash that begins the draft; nothing for any other draft. */
export const skillQuery = (draft: string): string | undefined => /^\/([^\s/]*)$/.exec(draft)?.[1];
