/*
 * Rewrites a Markdown tree so that markers such as "[2]" become links to cited sources. Each text
 * node is split into plain text and links, and then punctuation that directly follows a link is
 * joined to it. The links share an address prefix by which other code recognises them.
 */
import { textNode, type TreeNode } from '#ui/markdown/tree.ts';

export const citationAddress = '#vl-cite-';

interface LinkNode extends TreeNode {
  url?: string;
  data?: { hName: string; hProperties: { className: string } };
}

const closingPunctuation = /^[。，、；：！？…）」』”’》〉.,;:!?)\]]+/;

const isCitation = ({ type, url }: LinkNode): boolean =>
  type === 'link' && url?.startsWith(citationAddress) === true;

/** Prevents a line break between a citation and the punctuation after it. */
export function groupCitationPunctuation(nodes: LinkNode[]): LinkNode[] {
  const grouped: LinkNode[] = [];
  for (const node of nodes) {
    const before = grouped.at(-1);
    // Only punctuation at the very start of the text counts, so "。No" yields "。" and the rest
    // becomes its own node.
    const [punctuation] = (node.type === 'text' && closingPunctuation.exec(node.value!)) || [];
    if (!punctuation || !before || !isCitation(before)) {
      grouped.push(node);
      continue;
    }
    // Replaces the citation already pushed, so it isn't listed twice.
    grouped[grouped.length - 1] = {
      type: 'citationGroup',
      data: { hName: 'span', hProperties: { className: 'vl-chat-cite-group' } },
      children: [before, textNode(punctuation)],
    };
    const rest = node.value!.slice(punctuation.length);
    if (rest) grouped.push(textNode(rest));
  }
  return grouped;
}

/**
 * The capturing group makes `split` keep the markers as parts of their own.
 */
const withCitations = (text: string, count: number): LinkNode[] =>
  text
    .split(/(\[\d{1,3}\])/)
    .filter(Boolean)
    .map((part) => {
      const number = Number(/^\[(\d+)\]$/.exec(part)?.[1]);
      // Written as a negation so that NaN, the result for ordinary text, also stays text, as do
      // "[0]" and numbers above `count`.
      if (!(number >= 1 && number <= count)) return textNode(part);
      const url = `${citationAddress}${number}`;
      return { type: 'link', url, children: [textNode(String(number))] };
    });

/** Returns a Markdown plugin that turns the markers "[1]" to "[count]" into links to the cited sources. */
export const citationMarkers = ({ count }: { count: number }) =>
  function cite(parent: LinkNode): void {
    // The prefix covers both `link` and `linkReference` nodes, whose content must not contain
    // another link.
    if (count === 0 || !parent.children || parent.type.startsWith('link')) return;
    const nodes = parent.children.flatMap((child) => {
      cite(child);
      return child.type === 'text' ? withCitations(child.value ?? '', count) : [child];
    });
    // Grouping has to come after the split, because it looks for the links the split creates.
    parent.children = groupCitationPunctuation(nodes);
  };
