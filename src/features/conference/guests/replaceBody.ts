import { parseConferenceFrontMatter } from './frontMatter.ts';
import { opensFrontMatter, splitFrontMatter } from './frontMatterBlock.ts';
import { documentOf, lineBreakOf, writeFrontMatter } from './writeFrontMatter.ts';

/** Replaces the text below the front matter of a description. The front matter itself isn't changed. */
export function replaceConferenceBody(description: string, body: string): string {
  const read = parseConferenceFrontMatter(description);
  const { editable, prefix } = read;
  if (!editable) return description;
  // A text that begins with `---` would be read as front matter, so put real front matter above the text.
  const isMistaken = prefix === '' && opensFrontMatter(body) && !splitFrontMatter(body);
  if (isMistaken) return writeFrontMatter(description, documentOf(read), body);
  const isJoined = prefix !== '' && !prefix.endsWith('\n') && body !== '';
  return prefix + (isJoined ? lineBreakOf(description) : '') + body;
}
