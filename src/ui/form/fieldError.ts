import { createContext, type ReactNode, use, useId } from 'react';

/** Why the form around a field refuses its value, by the field's id. */
export const RefusedValues = createContext<ReadonlyMap<string, string>>(new Map());

interface FieldAttributes {
  id?: string;
  'aria-describedby'?: string;
}

/** What a field says of its value, itself or by the form around it, and what ties the two together for a screen reader. */
export function useFieldError(field: FieldAttributes, ownError: ReactNode) {
  const generatedId = useId();
  const id = field.id ?? generatedId;
  const errorId = `${id}-error`;
  const error = ownError || use(RefusedValues).get(id);
  if (!error) return { id, errorId, error, wiring: {} };
  const describedBy = [field['aria-describedby'], errorId].filter(Boolean).join(' ');
  return { id, errorId, error, wiring: { 'aria-invalid': true, 'aria-describedby': describedBy } };
}
