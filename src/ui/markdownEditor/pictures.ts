import { Image } from '@tiptap/extension-image';
import { isOwnPicture } from '#ui/markdown/pictures.ts';

/** A picture in the text, which is kept as it is. One from elsewhere shows its words: nobody there learns who edits. */
export const Picture = Image.extend({
  renderHTML({ HTMLAttributes: { src, alt, title } }) {
    if (isOwnPicture(String(src))) return ['img', { src, alt, title }];
    return ['span', { title: src, 'data-picture': '' }, String(alt || src)];
  },
}).configure({ inline: true });
