/*
 * Renders a controlled input for a code of fixed length. Typed text passes through onlyDigits
 * inside cleanTyping before onChange hands it to the parent, which owns the value. The length of
 * that value drives both the row of marks below the input and the counter in the corner.
 */
import type { ComponentProps, ReactNode } from 'react';
import { cn } from '#ui/base/cn.ts';
import { Field } from '#ui/form/Field.tsx';
import { useFieldError } from '#ui/form/fieldError.ts';
import { cleanTyping } from './cleanTyping.ts';
import { onlyDigits } from './identifier.ts';

/** Shows one mark per digit, filled once the digit is typed. */
function DigitMarks({ typed, of }: { typed: number; of: number }) {
  // The fallback to undefined removes the attribute. React would write false as the text "false",
  // and data-filled styles match any present attribute. With typed 2 and of 6, the marks at index
  // 0 and 1 are filled.
  return (
    <span className="flex gap-1 px-1" aria-hidden>
      {Array.from({ length: of }, (_, index) => (
        <span
          key={index}
          className="h-0.5 flex-1 rounded-sm bg-track transition-colors data-filled:bg-accent"
          data-filled={index < typed || undefined}
        />
      ))}
    </span>
  );
}

interface DigitFieldProps extends Omit<ComponentProps<'input'>, 'value' | 'onChange'> {
  label: string;
  value: string;
  digits: number;
  onChange: (value: string) => void;
  /** Shown at the end of the input, or below it if large text leaves no room. */
  action?: ReactNode;
}

/** Input for a fixed number of digits, with a counter. */
export function DigitField({
  label,
  value,
  digits,
  onChange,
  action,
  ...attributes
}: DigitFieldProps) {
  const { id, errorId, error, wiring } = useFieldError(attributes, undefined);
  // Pads to the width of the total, so the counter keeps its length: with 10 digits, 2 typed ones
  // give "02", with 6 digits they give "2".
  const count = String(value.length).padStart(String(digits).length, '0');
  // In the input, id, inputMode, required and className follow the spread attributes, so a
  // caller's className is replaced.
  return (
    <div className="@container relative">
      <Field id={id} errorId={errorId} label={label} error={error}>
        <div className="relative">
          <input
            {...attributes}
            {...wiring}
            id={id}
            inputMode="numeric"
            required
            className={cn('vl-input', error && 'vl-input--invalid')}
            value={value}
            {...cleanTyping((typed) => onlyDigits(typed, digits), onChange)}
          />
          {action && (
            <div className="absolute inset-y-0 right-1 flex items-center @max-[14rem]:static @max-[14rem]:mt-1">
              {action}
            </div>
          )}
        </div>
        <DigitMarks typed={value.length} of={digits} />
      </Field>
      <span
        className="absolute top-0 right-0 text-xs text-faint tabular-nums data-complete:text-accent @max-[14rem]:hidden"
        data-complete={value.length === digits || undefined}
        aria-hidden
      >
        {count} / {digits}
      </span>
    </div>
  );
}
