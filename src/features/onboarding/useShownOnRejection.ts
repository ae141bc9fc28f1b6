import { useEffect, useRef } from 'react';

/** Brings fields into view whenever the user wanted to go on without them. */
export function useShownOnRejection(invalidAttempt: number) {
  const fields = useRef<HTMLDivElement>(null);
  useEffect(() => {
    if (invalidAttempt > 0) fields.current!.scrollIntoView({ block: 'center' });
  }, [invalidAttempt]);
  return fields;
}
