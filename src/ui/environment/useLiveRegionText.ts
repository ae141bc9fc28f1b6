import { useState } from 'react';

/** For a live region: the text, once it is another one than at first. What stands there from the start is no news. */
export function useLiveRegionText(text: string): string {
  const [first, setFirst] = useState<string | undefined>(text);
  if (first !== undefined && first !== text) setFirst(undefined);
  return first === text ? '' : text;
}
