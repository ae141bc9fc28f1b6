/*
 * Joins a label and a password field through a generated id. The id comes after the other
 * attributes, so a caller's own id can't break that link.
 */
import { useId, type ComponentProps } from 'react';
import { Field } from '#ui/form/Field.tsx';
import { PasswordField } from '#ui/form/PasswordField.tsx';

/** A password with its label above it. */
export function PasswordInput({
  label,
  ...attributes
}: ComponentProps<typeof PasswordField> & { label: string }) {
  const id = useId();
  return (
    <Field id={id} errorId={`${id}-error`} label={label}>
      <PasswordField {...attributes} id={id} />
    </Field>
  );
}
