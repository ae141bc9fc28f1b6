import type { TreeNode } from './tree.ts';

interface ElementNode extends TreeNode {
  tagName?: string;
  properties?: Record<string, unknown>;
}

/** Of a list or quote: its marks stand where its words begin, on the right in Arabic. */
export const ownDirection = { dir: 'auto' };

const markedBlocks = /^(ul|ol|blockquote)$/;

export const ownDirectionPlugin = () => setDirection;

function setDirection({ tagName = '', properties, children }: ElementNode): void {
  if (markedBlocks.test(tagName)) Object.assign(properties!, ownDirection);
  children?.forEach(setDirection);
}
