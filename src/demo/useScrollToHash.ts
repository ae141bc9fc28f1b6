import { useEffect } from 'react';
import { scrollToHash } from '#ui/page/scrollToHash.ts';

/** Scrolls to the element that the URL names, after the page has rendered. */
export const useScrollToHash = () => useEffect(() => void scrollToHash(), []);
