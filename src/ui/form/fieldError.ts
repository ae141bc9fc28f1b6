import { createContext, type ReactNode, use, useId } from 'react';

/** Error messages that the surrounding form shows at its fields. The keys are the ids of the fields. */
export const RefusedValues = createContext<ReadonlyMap<string, string>>(new Map());

interface FieldAttributes {
  id?: string;
  'aria-describedby'?: string;
}

/**
 * Returns the error message of a field, and the attributes that connect the message with the field for screen readers.
 */
export function useFieldError(field: FieldAttributes, ownError: ReactNode) {
  const generatedId = useId();
  const id = field.id ?? generatedId;
  const errorId = `${id}-error`;
  const error = ownError || use(RefusedValues).get(id);
  if (!error) return { id, errorId, error, wiring: {} };
  const describedBy = [field['aria-describedby'], errorId].filter(Boolean).join(' ');
  return { id, errorId, error, wiring: { 'aria-invalid': true, 'aria-describedby': describedBy } };
}
