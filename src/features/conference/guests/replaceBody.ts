import { parseConferenceFrontMatter } from './frontMatter.ts';
import { lineBreakOf } from './writeFrontMatter.ts';

/** The description with another text below its YAML block, which stays as it is written. */
export function replaceConferenceBody(description: string, body: string): string {
  const { editable, prefix } = parseConferenceFrontMatter(description);
  if (!editable) return description;
  const isJoined = prefix !== '' && !prefix.endsWith('\n') && body !== '';
  return prefix + (isJoined ? lineBreakOf(description) : '') + body;
}
