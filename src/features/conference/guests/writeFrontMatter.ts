import { Document } from 'yaml';
import type { ConferenceFrontMatter } from './frontMatter.ts';

export const lineBreakOf = (description: string): string =>
  description.includes('\r\n') ? '\r\n' : '\n';

/** Returns the front matter of a description, or creates it. */
export const documentOf = ({ document }: ConferenceFrontMatter): Document =>
  document ?? new Document({ vorlane: { version: 1 } });

/** Returns the description with changed front matter. Comments and other unchanged parts of the YAML are kept. */
export function writeFrontMatter(description: string, document: Document, body: string): string {
  const lineBreak = lineBreakOf(description);
  const yaml = document.toString({ lineWidth: 0, directives: false });
  return ['---', yaml.replace(/\r?\n/g, lineBreak) + '---', body].join(lineBreak);
}
