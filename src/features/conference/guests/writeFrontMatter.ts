import { Document } from 'yaml';
import type { ConferenceFrontMatter } from './frontMatter.ts';

export const lineBreakOf = (description: string): string =>
  description.includes('\r\n') ? '\r\n' : '\n';

/** The YAML of a description, or the beginning of one. */
export const documentOf = ({ document }: ConferenceFrontMatter): Document =>
  document ?? new Document({ vorlane: { version: 1 } });

/** The description with a changed block. What the change did not touch stays, comments included. */
export function writeFrontMatter(description: string, document: Document, body: string): string {
  const lineBreak = lineBreakOf(description);
  const yaml = document.toString({ lineWidth: 0, directives: false });
  return ['---', yaml.replace(/\r?\n/g, lineBreak) + '---', body].join(lineBreak);
}
