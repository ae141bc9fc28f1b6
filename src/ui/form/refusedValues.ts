import { createContext } from 'react';

/** Why the form around a field refuses its value, by the field's id. */
export const RefusedValues = createContext<ReadonlyMap<string, string>>(new Map());
