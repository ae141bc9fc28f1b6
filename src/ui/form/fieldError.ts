import { useId } from 'react';

interface FieldAttributes {
  id?: string;
  'aria-describedby'?: string;
  'aria-invalid'?: unknown;
}

/** Ties a field to its error message, so that a screen reader reads both. */
export function useFieldError(field: FieldAttributes, error: unknown) {
  const generatedId = useId();
  const id = field.id ?? generatedId;
  const errorId = `${id}-error`;
  if (!error) return { id, errorId, wiring: {} };
  const describedBy = [field['aria-describedby'], errorId].filter(Boolean).join(' ');
  return { id, errorId, wiring: { 'aria-invalid': true, 'aria-describedby': describedBy } };
}
