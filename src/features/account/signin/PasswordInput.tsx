/*
 * Joins a label, an error message and a password field through the ids and attributes from
 * useFieldError.
 */
import type { ComponentProps, ReactNode } from 'react';
import { cn } from '#ui/base/cn.ts';
import { Field } from '#ui/form/Field.tsx';
import { useFieldError } from '#ui/form/fieldError.ts';
import { PasswordField } from '#ui/form/PasswordField.tsx';

interface PasswordInputProps extends ComponentProps<typeof PasswordField> {
  label: string;
  error?: ReactNode;
}

export function PasswordInput({ label, error: ownError, ...attributes }: PasswordInputProps) {
  // The caller's error goes through the hook, and the one it returns decides both the message and
  // the invalid style.
  const { id, errorId, error, wiring } = useFieldError(attributes, ownError);
  return (
    <Field id={id} errorId={errorId} label={label} error={error}>
      <PasswordField
        {...attributes}
        {...wiring}
        id={id}
        inputClassName={cn('vl-input pr-11', error && 'vl-input--invalid')}
      />
    </Field>
  );
}
