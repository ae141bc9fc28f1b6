import type { ReactNode } from 'react';
import type { Drawings } from './drawings.ts';

export type EmptyPage = 'timeline' | 'chat' | 'profile' | 'generic';

export interface EmptyPageInputs {
  page: EmptyPage;
  size?: number;
}

type Picture = (inputs: EmptyPageInputs) => ReactNode;

/** Draws the picture for one empty page, in its usual size where its place asks for none. */
export const emptyPage = (Picture: Picture, page: EmptyPage, usualSize?: number) =>
  function EmptyPagePicture({ size = usualSize }: { size?: number }) {
    return <Picture page={page} size={size} />;
  };

/** Draws the picture for every empty page. */
export const emptyPages = (Picture: Picture): Drawings => ({
  'empty.timeline': emptyPage(Picture, 'timeline'),
  'empty.chat': emptyPage(Picture, 'chat'),
  'empty.profile': emptyPage(Picture, 'profile'),
  'empty.generic': emptyPage(Picture, 'generic'),
});
