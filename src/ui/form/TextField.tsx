import type { ComponentProps, ReactNode } from 'react';
import { cn } from '#ui/base/cn.ts';
import { Field } from './Field.tsx';
import { useFieldError } from './fieldError.ts';

export interface TextFieldProps extends ComponentProps<'input'> {
  label?: ReactNode;
  error?: ReactNode;
}

export function TextField({ label, error: ownError, className, ...attributes }: TextFieldProps) {
  const { id, errorId, error, wiring } = useFieldError(attributes, ownError);
  return (
    <Field id={id} errorId={errorId} label={label} error={error}>
      <input
        {...attributes}
        {...wiring}
        id={id}
        className={cn('vl-input', error && 'vl-input--invalid', className)}
      />
    </Field>
  );
}
