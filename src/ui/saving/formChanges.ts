import { createContext, useContext, useEffect } from 'react';

/** Called with 1 when a form has unsaved changes, and with -1 when it no longer has any. */
export const ChangedForms = createContext<(more: 1 | -1) => void>(() => {});

/** Ignores spaces around a text, because they are removed when the text is saved. */
const saidBy = (value: unknown): string =>
  typeof value === 'string' ? value.trim() : (JSON.stringify(value) ?? '');

export const isSameValue = (one: unknown, other: unknown): boolean => saidBy(one) === saidBy(other);

/** Returns whether the user has changed any of the fields, and reports this to `ChangedForms`. */
export function useFormChanges<Fields extends object>(
  fields: Partial<Fields>,
  before: Partial<Fields>,
): boolean {
  const count = useContext(ChangedForms);
  const names = Object.keys(fields) as (keyof Fields)[];
  const isChanged = names.some((name) => !isSameValue(fields[name], before[name]));
  useEffect(() => {
    if (!isChanged) return undefined;
    count(1);
    return () => count(-1);
  }, [isChanged, count]);
  return isChanged;
}
