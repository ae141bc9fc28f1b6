import type { TreeNode } from './tree.ts';

interface ElementNode extends TreeNode {
  tagName?: string;
  properties?: Record<string, unknown>;
}

const blocks = /^(p|li|h[1-6])$/;

/** Marks each block that can be the target of a quote from the text. */
export const quoteAnchorPlugin = () => mark;

function mark({ tagName = '', properties, children }: ElementNode): void {
  if (blocks.test(tagName)) properties!.dataTranscriptLine = '';
  children?.forEach(mark);
}
