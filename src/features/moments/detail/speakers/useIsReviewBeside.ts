import { useMediaQuery } from '#ui/environment/mediaQuery.ts';

/** Whether the screen has space for the speaker review beside the text. Otherwise, the review covers the text. */
export const useIsReviewBeside = (): boolean => useMediaQuery('(min-width: 64rem)');
