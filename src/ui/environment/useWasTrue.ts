import { useState } from 'react';

/**
 * Returns whether the condition has been true since the component was mounted. With it, a dialog is rendered from its
 * first use on.
 */
export function useWasTrue(condition: boolean): boolean {
  const [wasTrue, setWasTrue] = useState(condition);
  if (condition && !wasTrue) setWasTrue(true);
  return wasTrue;
}
