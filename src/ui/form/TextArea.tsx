import type { ComponentProps, ReactNode } from 'react';
import { cn } from '#ui/base/cn.ts';
import { Field } from './Field.tsx';
import { useFieldError } from './fieldError.ts';

export interface TextAreaProps extends ComponentProps<'textarea'> {
  label?: ReactNode;
  error?: ReactNode;
}

export function TextArea({ label, error: ownError, className, ...attributes }: TextAreaProps) {
  const { id, errorId, error, wiring } = useFieldError(attributes, ownError);
  return (
    <Field id={id} errorId={errorId} label={label} error={error}>
      <textarea
        {...attributes}
        {...wiring}
        id={id}
        className={cn('vl-input resize-none', error && 'vl-input--invalid', className)}
      />
    </Field>
  );
}
