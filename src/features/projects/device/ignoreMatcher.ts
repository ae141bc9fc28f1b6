const partsOf = (path: string): string[] => path.normalize('NFC').split('/');

/**
 * Whether a name fits a pattern such as "*.log". Doesn't use a regular expression, because a pattern with many stars
 * could block the page.
 */
function fits(name: string, pattern: string): boolean {
  const [start, ...others] = pattern.split('*') as [string, ...string[]];
  const end = others.pop();
  if (end === undefined) return name === pattern;
  if (!name.startsWith(start)) return false;
  let position = start.length;
  for (const part of others) {
    const found = name.indexOf(part, position);
    if (found < 0) return false;
    position = found + part.length;
  }
  return name.endsWith(end) && name.length - end.length >= position;
}

/**
 * Returns a function that checks whether one of the project's ignore rules covers a file. A rule covers all files and
 * folders whose path contains it, at any depth.
 */
export function ignoreMatcher(rules: readonly string[]): (path: string) => boolean {
  const patterns = rules.map((rule) => partsOf(rule.trim().replaceAll(/^\/+|\/+$/g, '')));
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
