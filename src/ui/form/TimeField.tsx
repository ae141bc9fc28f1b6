import type { ReactNode } from 'react';
import { cn } from '#ui/base/cn.ts';
import { Field } from './Field.tsx';
import { useFieldError } from './fieldError.ts';
import { TimeInput } from './TimeInput.tsx';

interface TimeFieldProps {
  label: ReactNode;
  value: string;
  error?: ReactNode;
  onChange: (time: string) => void;
}

export function TimeField({ label, value, error: ownError, onChange }: TimeFieldProps) {
  const { id, errorId, error, wiring } = useFieldError({}, ownError);
  return (
    <Field id={id} errorId={errorId} label={label} error={error}>
      <TimeInput
        {...wiring}
        id={id}
        value={value}
        className={cn(error && 'vl-input--invalid')}
        onChange={onChange}
      />
    </Field>
  );
}
