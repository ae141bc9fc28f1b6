import { useState } from 'react';

/**
 * Returns the text for a live region, or an empty text while it is still the first one. Screen readers should announce
 * only changes.
 */
export function useLiveRegionText(text: string): string {
  const [first, setFirst] = useState<string | undefined>(text);
  if (first !== undefined && first !== text) setFirst(undefined);
  return first === text ? '' : text;
}
