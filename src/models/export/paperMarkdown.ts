import type {
  Definition,
  List,
  Nodes,
  Paragraph,
  PhrasingContent,
  Root,
  RootContent,
  TableCell,
} from 'mdast';
import { readMarkdown } from '#ui/markdown/readMarkdown.ts';
import { softBreaksPlugin } from '#ui/markdown/softBreaksPlugin.ts';
import { replaceChildren, textNode, type TreeNode } from '#ui/markdown/tree.ts';
import { printable } from './printable.ts';

type Definitions = Map<string, Definition>;

function collectDefinitions(node: Nodes, found: Definitions): Definitions {
  if (node.type === 'definition' && !found.has(node.identifier)) found.set(node.identifier, node);
  if ('children' in node) for (const child of node.children) collectDefinitions(child, found);
  return found;
}

/**
 * Returns the nodes that replace a node in a document. References and footnotes become plain content, because a reader
 * on paper can't follow them.
 */
function replacementsFor(node: Nodes, definitions: Definitions): readonly Nodes[] {
  switch (node.type) {
    case 'linkReference':
      return [{ ...definitions.get(node.identifier)!, type: 'link', children: node.children }];
    case 'imageReference':
      return [{ ...definitions.get(node.identifier)!, type: 'image', alt: node.alt }];
    case 'footnoteReference':
      return [{ type: 'text', value: `[${node.label ?? node.identifier}]` }];
    case 'footnoteDefinition': {
      const label = textNode(`[${node.label ?? node.identifier}] `) as PhrasingContent;
      const [first, ...others] = node.children;
      return first?.type === 'paragraph'
        ? [{ ...first, children: [label, ...first.children] }, ...others]
        : [{ type: 'paragraph', children: [label] }, ...node.children];
    }
    case 'table': {
      const columns = node.children[0]!.children.length;
      const empty: TableCell = { type: 'tableCell', children: [] };
      // A row can have fewer or more cells than the first row, so give all rows the same number of cells.
      const children = node.children.map((row) => ({
        ...row,
        children: Array.from({ length: columns }, (_, column) => row.children[column] ?? empty),
      }));
      return [{ ...node, children }];
    }
    default:
      return ['definition', 'thematicBreak', 'yaml'].includes(node.type) ? [] : [node];
  }
}

/** Parses Markdown into the blocks of a document that can be printed. */
export function paperMarkdown(markdown: string): RootContent[] {
  const root = readMarkdown(printable(markdown));
  const definitions = collectDefinitions(root, new Map());
  replaceChildren(
    root as TreeNode,
    (node) => replacementsFor(node as Nodes, definitions) as TreeNode[],
  );
  softBreaksPlugin()(root as TreeNode);
  return (root as Root).children;
}

/**
 * Whether a paragraph introduces the next paragraph, like the name of a speaker in a transcript. Both must stay on the
 * same page.
 */
export const isLabel = ({ children }: Paragraph): boolean =>
  children.length === 1 && children[0]!.type === 'strong';

/** Returns the text of a node without its formatting. */
export function plainTextOf(node: Nodes): string {
  if ('children' in node) return node.children.map(plainTextOf).join('');
  if (node.type === 'break') return '\n';
  if (node.type === 'image') return node.alt || node.url;
  return 'value' in node ? node.value : '';
}

/** Whether the items of a list are separated like paragraphs. */
export const isLoose = ({ spread, children }: List): boolean =>
  Boolean(spread) || children.some((item) => item.spread);
