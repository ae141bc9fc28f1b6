import type { ReactNode } from 'react';

/** A text within the main text of a summary: an item of a group, or the title of the group if `item` is undefined. */
export interface ContentText {
  group: number;
  item?: number;
  text: string;
  /** Id of the element, if another element refers to it. */
  id?: string;
}

/** Returns the element that is shown for a text, such as an input field. */
export type RenderContentText = (contentText: ContentText, content: ReactNode) => ReactNode;

/** Shows a text as it is. */
export const showText: RenderContentText = (_, content) => content;
