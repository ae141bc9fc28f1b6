import { looseName } from './sameName.ts';

/** Splits a path into names. Some users write rules with backslashes, as Windows writes paths. */
const partsOf = (path: string): string[] => looseName(path).split(/[\\/]+/);

/**
 * Whether a name fits a pattern, which is split at its stars. Doesn't use a regular expression, because a pattern with
 * many stars could block the page.
 */
function fits(name: string, pattern: readonly string[]): boolean {
  const start = pattern[0]!;
  const end = pattern.at(-1)!;
  if (pattern.length === 1) return name === start;
  if (!name.startsWith(start) || !name.endsWith(end)) return false;
  let position = start.length;
  for (const part of pattern.slice(1, -1)) {
    const found = name.indexOf(part, position);
    if (found < 0) return false;
    position = found + part.length;
  }
  return position + end.length <= name.length;
}

/**
 * Returns a function that checks whether one of the project's ignore rules covers a file. A rule covers all files and
 * folders whose path contains it, at any depth.
 */
export function ignoreMatcher(rules: readonly string[]): (path: string) => boolean {
  const patterns = rules.map((rule) =>
    partsOf(rule.trim().replaceAll(/^[\\/]+|[\\/]+$/g, '')).map((part) => part.split('*')),
  );
  return (path) => {
    const names = partsOf(path);
    return patterns.some((pattern) =>
      names.some(
        (_, start) =>
          start + pattern.length <= names.length &&
          pattern.every((part, index) => fits(names[start + index]!, part)),
      ),
    );
  };
}
