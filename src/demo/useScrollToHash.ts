import { useEffect } from 'react';
import { scrollToHash } from '#ui/page/scrollToHash.ts';

/** Shows the part of the page that the address names, once the page is drawn. */
export const useScrollToHash = () => useEffect(() => void scrollToHash(), []);
