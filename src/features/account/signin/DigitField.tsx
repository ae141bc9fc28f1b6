import type { ComponentProps, ReactNode } from 'react';
import { TextField } from '#ui/form/TextField.tsx';
import { cleanTyping } from './cleanTyping.ts';
import { onlyDigits } from './identifier.ts';
import { DigitMarks } from './DigitMarks.tsx';

interface DigitFieldProps extends Omit<
  ComponentProps<typeof TextField>,
  'value' | 'onChange' | 'label'
> {
  label: string;
  value: string;
  digits: number;
  onChange: (value: string) => void;
  /** Stands at the end of the field, or below it where large letters need the room. */
  action?: ReactNode;
}

/** A field for a known number of digits, which shows how many there are. */
export function DigitField({
  label,
  value,
  digits,
  onChange,
  action,
  ...attributes
}: DigitFieldProps) {
  const count = String(value.length).padStart(String(digits).length, '0');
  return (
    <div className="grid gap-2">
      <div className="@container relative">
        <TextField
          {...attributes}
          label={label}
          inputMode="numeric"
          required
          value={value}
          {...cleanTyping((typed) => onlyDigits(typed, digits), onChange)}
        />
        <span
          className="absolute top-0 right-0 text-xs text-faint tabular-nums data-complete:text-accent @max-[14rem]:hidden"
          data-complete={value.length === digits || undefined}
          aria-hidden
        >
          {count} / {digits}
        </span>
        {action && (
          <div className="absolute right-1 bottom-1 @max-[14rem]:static @max-[14rem]:mt-1">
            {action}
          </div>
        )}
      </div>
      <DigitMarks typed={value.length} of={digits} />
    </div>
  );
}
