import type { Nodes, Root } from 'mdast';
import type { Parser, Processor } from 'unified';

/**
 * Minimum length of a section in characters. Long texts are parsed section by section, because this takes less time.
 */
const sectionLength = 4000;

/** Matches the beginning of a heading or paragraph that can't belong to a list or quote above it. */
const beginnings = /(?<=\S[ \t]*\n\n)(?=#|(?:\*\*)?\p{L})/gu;

/** Returns the first place at or after `least` where a section can end. */
function sectionEnd(text: string, least: number): number {
  beginnings.lastIndex = least;
  return least < text.length ? (beginnings.exec(text)?.index ?? text.length) : text.length;
}

/**
 * Whether the last block of a section may continue in the next section. For example, a code block may have been cut
 * in two at a blank line.
 */
function mayGoOn(node: Nodes): boolean {
  const last = 'children' in node && node.children.at(-1);
  return last ? mayGoOn(last) : node.type === 'code' || node.type === 'html';
}

/** Converts positions in a section to positions in the whole text. */
function move(node: Nodes, offset: number, lines: number): void {
  if (node.position) {
    const { start, end } = node.position;
    const moved = (point: typeof start) => ({
      ...point,
      line: point.line + lines,
      offset: point.offset! + offset,
    });
    node.position = { start: moved(start), end: moved(end) };
  }
  if ('children' in node) for (const child of node.children) move(child, offset, lines);
}

/** Parses a long text section by section. The result is the same as if the whole text were parsed at once. */
export function sectionsPlugin(this: Processor): void {
  const readWhole = this.parser as Parser<Root>;
  const read: Parser<Root> = (text, file) => {
    // A text that defines addresses of links must stay whole, because a link in any section may use the addresses.
    if (text.length < 2 * sectionLength || text.includes(']:')) return readWhole(text, file);
    const root: Root = { type: 'root', children: [] };
    let lines = 0;
    for (let start = 0, length = sectionLength; start < text.length;) {
      const end = sectionEnd(text, start + length);
      const section = text.slice(start, end);
      const part = readWhole(section, file);
      if (end < text.length && mayGoOn(part)) {
        length *= 2;
        continue;
      }
      for (const child of part.children) {
        move(child, start, lines);
        root.children.push(child);
      }
      lines += section.split('\n').length - 1;
      start = end;
      length = sectionLength;
    }
    return root;
  };
  this.parser = read;
}
