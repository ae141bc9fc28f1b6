/*
 * Draws a checkbox with its text beside it and its error message below. `useFieldError` supplies
 * the id, the error and the attributes that are spread on the input, and `Field` shows the
 * message.
 */
import type { ComponentProps, ReactNode } from 'react';
import { Field } from '#ui/form/Field.tsx';
import { useFieldError } from '#ui/form/fieldError.ts';

interface CheckboxProps extends Omit<ComponentProps<'input'>, 'onChange' | 'type'> {
  /**
   * Receives the new state instead of the event, which is why the native `onChange` is omitted
   * above.
   */
  onChange: (checked: boolean) => void;
  children: ReactNode;
}

export function Checkbox({ onChange, children, ...attributes }: CheckboxProps) {
  const { id, errorId, error, wiring } = useFieldError(attributes, undefined);
  // `Field` gets no label here, because the label element below encloses the input and its text.
  return (
    <Field id={id} errorId={errorId} error={error}>
      <label className="vl-reach flex cursor-pointer items-start gap-2.5 text-muted">
        <input
          {...attributes}
          {...wiring}
          id={id}
          type="checkbox"
          className="mt-[0.2em] size-4 shrink-0 cursor-pointer rounded-sm accent-accent aria-invalid:outline-2 aria-invalid:outline-offset-2 aria-invalid:outline-danger"
          onChange={(event) => onChange(event.target.checked)}
        />
        <span className="min-w-0 text-pretty wrap-anywhere">{children}</span>
      </label>
    </Field>
  );
}
