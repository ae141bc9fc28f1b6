import { createContext, useContext, useEffect } from 'react';

/** Hears whether a form holds something new that nobody has typed: a date, a picture, a file. */
export const FormChanges = createContext<(isChanged: boolean) => void>(() => {});

/** Lets the window around a form ask before it throws away what was chosen in it. */
export function useFormChanges(isChanged: boolean): void {
  const tell = useContext(FormChanges);
  useEffect(() => {
    tell(isChanged);
    return () => tell(false);
  }, [isChanged, tell]);
}
