import { addressLength } from './bareAddress.ts';
import { replaceChildren, textNode, type TreeNode } from './tree.ts';

interface LinkNode extends TreeNode {
  url?: string;
  position?: { start: { offset: number }; end: { offset: number } };
}

/** Whether a link is only an address in the text, without any Markdown. */
const isBare = ({ type, children, position }: LinkNode): boolean =>
  type === 'link' &&
  (!position || position.end.offset - position.start.offset === children![0]?.value?.length);

const nextAddress = /https?:\/\/|www\./i;

/** Splits a text that begins with an address into links and the text between them. */
function splitAddresses(text: string): TreeNode[] {
  const length = addressLength(text);
  const remainingText = text.slice(length);
  const next = remainingText.search(nextAddress);
  const words = text.slice(0, length);
  const url = /^www/i.test(words) ? `http://${words}` : words;
  const link: LinkNode = { type: 'link', url, children: [textNode(words)] };
  if (next < 0) return [link, textNode(remainingText)];
  return [
    link,
    textNode(remainingText.slice(0, next)),
    ...splitAddresses(remainingText.slice(next)),
  ];
}

/** Removes the next words from the link of an address, if no space separates them, as in Chinese. */
export const bareLinksPlugin = () => (tree: TreeNode) =>
  replaceChildren(tree, (node: LinkNode) => {
    if (!isBare(node)) return [node];
    const text = node.children![0]!.value!;
    return addressLength(text) < text.length ? splitAddresses(text) : [node];
  });
