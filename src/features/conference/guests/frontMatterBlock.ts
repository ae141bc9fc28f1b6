/** A description that begins with front matter: YAML between two lines of three hyphens. */
export interface FrontMatterBlock {
  yaml: string;
  /** The front matter with both lines of hyphens. */
  prefix: string;
  body: string;
}

const openingLine = /^---[ \t]*(?:\r?\n|$)/;
const block = /^---[ \t]*\r?\n(?!---[ \t]*(?:\r?\n|$))([\s\S]*?\r?\n)---[ \t]*(?:\r?\n|$)/;

export function splitFrontMatter(description: string): FrontMatterBlock | undefined {
  const [prefix, yaml] = block.exec(description) ?? [];
  if (prefix === undefined || yaml === undefined) return undefined;
  return { yaml, prefix, body: description.slice(prefix.length) };
}

/** Whether the first line of a description opens front matter. The closing line may be missing. */
export const opensFrontMatter = (description: string): boolean => openingLine.test(description);
