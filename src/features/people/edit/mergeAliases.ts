import { type Merge, mergeLists } from '#ui/saving/mergeLists.ts';
import { splitAliases } from './splitAliases.ts';

/** Merges two changed versions of the field for aliases, name by name. */
export const mergeAliases: Merge<string> = (...versions) => {
  const [opened, mine, others] = versions.map((text) => splitAliases(text));
  const merged = mergeLists(opened!, others!, mine!);
  return merged && [...new Set(merged)].join(', ');
};
