import { useContext, useEffect } from 'react';
import { EnclosingSheet } from '#ui/form/enclosingSheet.ts';

/** Ignores spaces around a text, because they are removed when the text is saved. */
const saidBy = (value: unknown): string =>
  typeof value === 'string' ? value.trim() : (JSON.stringify(value) ?? '');

export const isSameValue = (one: unknown, other: unknown): boolean => saidBy(one) === saidBy(other);

/** Returns whether the user has changed any of the fields, and reports this to the `EditorSheet` around the form. */
export function useFormChanges<Fields extends object>(
  fields: Partial<Fields>,
  before: Partial<Fields>,
): boolean {
  const { countChangedForms } = useContext(EnclosingSheet);
  const names = Object.keys(fields) as (keyof Fields)[];
  const isChanged = names.some((name) => !isSameValue(fields[name], before[name]));
  useEffect(() => {
    if (!isChanged) return undefined;
    countChangedForms(1);
    return () => countChangedForms(-1);
  }, [isChanged, countChangedForms]);
  return isChanged;
}
