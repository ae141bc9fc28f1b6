import { useState } from 'react';

/**
 * Returns the text for a live region, but an empty text until `text` has changed, because screen readers should
 * announce only changes.
 */
export function useLiveRegionText(text: string): string {
  const [first, setFirst] = useState<string | undefined>(text);
  if (first !== undefined && first !== text) setFirst(undefined);
  return first === text ? '' : text;
}
