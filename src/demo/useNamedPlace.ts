import { useEffect } from 'react';
import { showNamedPlace } from '#ui/page/showNamedPlace.ts';

/** Shows the part of the page that the address names, once the page is drawn. */
export const useNamedPlace = () => useEffect(() => void showNamedPlace(), []);
