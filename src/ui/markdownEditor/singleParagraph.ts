import { Node } from '@tiptap/core';

/** A document that is one paragraph. */
export const SingleParagraph = Node.create({
  name: 'doc',
  topNode: true,
  content: 'paragraph',
});
