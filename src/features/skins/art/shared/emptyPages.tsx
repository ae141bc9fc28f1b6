import type { ReactNode } from 'react';
import type { Drawings } from './drawings.ts';

export type EmptyPage = 'timeline' | 'chat' | 'profile' | 'generic';

export interface EmptyPageInputs {
  page: EmptyPage;
  size?: number;
}

type Picture = (inputs: EmptyPageInputs) => ReactNode;

/** Creates the drawing for one page without content. `usualSize` applies if the page sets no size. */
export const emptyPage = (Picture: Picture, page: EmptyPage, usualSize?: number) =>
  function EmptyPagePicture({ size = usualSize }: { size?: number }) {
    return <Picture page={page} size={size} />;
  };

/** Creates the drawings for all pages without content. */
export const emptyPages = (Picture: Picture): Drawings => ({
  'empty.timeline': emptyPage(Picture, 'timeline'),
  'empty.chat': emptyPage(Picture, 'chat'),
  'empty.profile': emptyPage(Picture, 'profile'),
  'empty.generic': emptyPage(Picture, 'generic'),
});
