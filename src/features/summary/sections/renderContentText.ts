import type { ReactNode } from 'react';

/** A text of the main part of a summary: the title of a group, or with an `item` that statement. */
export interface ContentText {
  group: number;
  item?: number;
  text: string;
  /** The element's id, where something refers to it. */
  id?: string;
}

/** Puts something in the place of a text, for example a field to edit it. */
export type RenderContentText = (place: ContentText, content: ReactNode) => ReactNode;
