import type { Nodes, Root } from 'mdast';
import type { Parser, Processor } from 'unified';

/** The longer a text is, the longer each of its blocks takes to read: so many characters are read by themselves. */
const sectionLength = 4000;

/** Where a heading or a paragraph begins that no list and no quote before it can take in. */
const beginnings = /(?<=\S[ \t]*\n\n)(?=#|(?:\*\*)?\p{L})/gu;

/** The end of a section that has at least so many characters. */
function sectionEnd(text: string, least: number): number {
  beginnings.lastIndex = least;
  return least < text.length ? (beginnings.exec(text)?.index ?? text.length) : text.length;
}

/** Code and HTML may go on behind a blank line. */
function mayGoOn(node: Nodes): boolean {
  const last = 'children' in node && node.children.at(-1);
  return last ? mayGoOn(last) : node.type === 'code' || node.type === 'html';
}

/** Says where a node stands in the whole text. */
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

/** Reads a long text section by section, as it would be read in one go. */
export function sectionsPlugin(this: Processor): void {
  const readWhole = this.parser as Parser<Root>;
  const read: Parser<Root> = (text, file) => {
    // What is defined in one place may be used in every other.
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
