import { parseConferenceFrontMatter } from '#features/conference/guests/frontMatter.ts';
import { type MergeTexts, mergeTexts } from '../mergeForms.ts';

/** What two people have made of a description: its guests apart from its text, and only where they can be read then. */
export const mergeDescriptions: MergeTexts = (...versions) => {
  const [opened, mine, others] = versions.map(parseConferenceFrontMatter);
  const guests = mergeTexts(opened!.prefix, mine!.prefix, others!.prefix);
  const body = mergeTexts(opened!.body, mine!.body, others!.body);
  if (guests === undefined || body === undefined) return undefined;
  const merged = guests + body;
  return parseConferenceFrontMatter(merged).prefix === guests ? merged : undefined;
};
