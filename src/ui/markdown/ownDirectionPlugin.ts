import type { TreeNode } from './tree.ts';

interface ElementNode extends TreeNode {
  tagName?: string;
  properties?: Record<string, unknown>;
}

/**
 * HTML attributes of a list or quote. The browser takes the direction from the text, so that the markers of an Arabic
 * list are on the right.
 */
export const ownDirection = { dir: 'auto' };

const markedBlocks = /^(ul|ol|blockquote)$/;

export const ownDirectionPlugin = () => setDirection;

function setDirection({ tagName = '', properties, children }: ElementNode): void {
  if (markedBlocks.test(tagName)) Object.assign(properties!, ownDirection);
  children?.forEach(setDirection);
}
