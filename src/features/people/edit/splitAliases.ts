import { normalizeName } from '#base/normalizeName.ts';

const comma = /[,，、]/;

const partsOf = (text: string): string[] => text.split(comma).map((part) => normalizeName(part));

/**
 * Splits the text of the field for aliases at its commas. An alias that the person already has may contain commas
 * itself, such as "Smith, John", and stays whole.
 */
export function splitAliases(text: string, existingAliases: readonly string[] = []): string[] {
  const existing = existingAliases
    .filter((alias) => comma.test(alias))
    .map((alias) => ({ alias, parts: partsOf(alias) }));
  const aliases: string[] = [];
  let parts = partsOf(text);
  while (parts.length > 0) {
    const next = existing.find((each) => each.parts.every((part, index) => part === parts[index]));
    const alias = next?.alias ?? parts[0]!;
    if (alias) aliases.push(alias);
    parts = parts.slice(next?.parts.length ?? 1);
  }
  return aliases;
}
