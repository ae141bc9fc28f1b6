/** A description that begins with a YAML block between two lines of three hyphens. */
export interface FrontMatterBlock {
  yaml: string;
  /** The block with both its lines. */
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

/** Whether a description begins like one with a block, which may be unfinished. */
export const opensFrontMatter = (description: string): boolean => openingLine.test(description);
