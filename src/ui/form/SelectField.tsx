import type { ComponentProps, ReactNode } from 'react';
import { cn } from '#ui/base/cn.ts';
import { Field } from './Field.tsx';
import { useFieldError } from './fieldError.ts';

interface SelectFieldProps<Value extends string> extends Omit<
  ComponentProps<'select'>,
  'onChange'
> {
  label?: ReactNode;
  error?: ReactNode;
  value: Value;
  options: readonly { value: Value; label: string }[];
  onChange: (value: Value) => void;
}

export function SelectField<Value extends string>({
  label,
  error: ownError,
  options,
  onChange,
  className,
  ...attributes
}: SelectFieldProps<Value>) {
  const { id, errorId, error, wiring } = useFieldError(attributes, ownError);
  return (
    <Field id={id} errorId={errorId} label={label} error={error}>
      <select
        {...attributes}
        {...wiring}
        id={id}
        className={cn('vl-input', error && 'vl-input--invalid', className)}
        onChange={({ target }) => onChange(target.value as Value)}
      >
        {options.map((option) => (
          <option key={option.value} value={option.value}>
            {option.label}
          </option>
        ))}
      </select>
    </Field>
  );
}
