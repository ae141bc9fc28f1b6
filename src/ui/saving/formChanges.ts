import { createContext, useContext, useEffect } from 'react';

/** Hears of each form that begins to hold something unsaved, and of each that no longer does. */
export const ChangedForms = createContext<(more: 1 | -1) => void>(() => {});

/** Spaces around a text are not kept when it is saved. */
const saidBy = (value: unknown): string =>
  typeof value === 'string' ? value.trim() : (JSON.stringify(value) ?? '');

export const isSameValue = (one: unknown, other: unknown): boolean => saidBy(one) === saidBy(other);

/**
 * Tells whether the user has changed any of these fields, be it by typing or by choosing. The window around the form hears
 * of it, too.
 */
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
