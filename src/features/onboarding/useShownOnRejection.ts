import { useEffect, useRef } from 'react';

/** Scrolls the fields into view when the user tries to continue without an answer. */
export function useShownOnRejection(invalidAttempt: number) {
  const fields = useRef<HTMLDivElement>(null);
  useEffect(() => {
    if (invalidAttempt > 0) fields.current!.scrollIntoView({ block: 'center' });
  }, [invalidAttempt]);
  return fields;
}
