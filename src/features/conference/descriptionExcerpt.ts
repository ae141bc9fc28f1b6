import { truncate } from '#base/truncate.ts';
import { markdownPlainText } from '#ui/markdown/markdownPlainText.ts';
import { splitFrontMatter } from './guests/frontMatterBlock.ts';

/** Heading of the introduction. The editor for organizers inserts this heading in the organizer's language. */
const aboutHeading =
  /^#{2,3}\s+(会议简介|会议概览|活动简介|イベント紹介|행사 소개|introducción|présentation|about|overview|introduction)\s*$/i;
const heading = /^#{1,6}\s/;
/** Matches headings, tables and pictures, which make no sense in a short text. */
const leftOut = /^(#{1,6}\s|\||!\[)/;

/** Returns the lines below the heading of the introduction, or all lines if there is no such heading. */
function aboutSection(lines: string[]): { lines: string[]; isNamed: boolean } {
  const start = lines.findIndex((line) => aboutHeading.test(line.trim()));
  if (start < 0) return { lines, isNamed: false };
  const after = lines.slice(start + 1);
  const end = after.findIndex((line) => heading.test(line.trim()));
  return { lines: end < 0 ? after : after.slice(0, end), isNamed: true };
}

/** Returns the introduction of a conference in plain text, or else its first paragraph. */
export function conferenceDescriptionExcerpt(description: string, limit: number): string {
  const whole = description.trim();
  const markdown = splitFrontMatter(whole)?.body.trim() ?? whole;
  const { lines, isNamed } = aboutSection(markdown.split(/\r?\n/));
  const paragraphs = lines
    .join('\n')
    .split(/\n\s*\n/)
    .map((paragraph) => paragraph.trim())
    .filter((paragraph) => !leftOut.test(paragraph))
    .map(markdownPlainText)
    .filter(Boolean);
  const text = isNamed ? paragraphs.join(' ') : (paragraphs[0] ?? '');
  return text.length <= limit ? text : `${truncate(text, limit - 1).trimEnd()}…`;
}

/** Removes the section or paragraph whose text is `excerpt`. Returns an empty string if only headings are left. */
export function withoutExcerpt(markdown: string, excerpt: string): string {
  const isOther = (part: string) => markdownPlainText(part.replace(/^#.*/, '')) !== excerpt;
  const rest = markdown
    .split(/^(?=#)/m)
    .filter(isOther)
    .flatMap((section) => section.split(/(?<=\n\s*\n)/))
    .filter(isOther)
    .join('');
  return /^ *[^#\s]/m.test(rest) ? rest : '';
}
