import { parseConferenceFrontMatter } from './frontMatter.ts';
import { opensFrontMatter, splitFrontMatter } from './frontMatterBlock.ts';
import { documentOf, lineBreakOf, writeFrontMatter } from './writeFrontMatter.ts';

/** The description with another text below its YAML block, which stays as it is written. */
export function replaceConferenceBody(description: string, body: string): string {
  const read = parseConferenceFrontMatter(description);
  const { editable, prefix } = read;
  if (!editable) return description;
  // A line across the page at the top would be taken for the beginning of a block, unless there is one.
  const isMistaken = prefix === '' && opensFrontMatter(body) && !splitFrontMatter(body);
  if (isMistaken) return writeFrontMatter(description, documentOf(read), body);
  const isJoined = prefix !== '' && !prefix.endsWith('\n') && body !== '';
  return prefix + (isJoined ? lineBreakOf(description) : '') + body;
}
