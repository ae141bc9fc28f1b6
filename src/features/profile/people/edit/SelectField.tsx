/*
 * Draws a native select within a form field and hands the chosen option's value to the caller, who
 * holds the current value.
 */
import { useId } from 'react';
import { Field } from '#ui/form/Field.tsx';

interface SelectFieldProps {
  label?: string;
  /** Names it where no label is seen. */
  'aria-label'?: string;
  options: readonly { value: string; label: string }[];
  value: string;
  onChange: (value: string) => void;
}

/**
 * `name` gathers the remaining props, by the interface just `aria-label`, so that it lands on the
 * select itself and not on the field around it.
 */
export function SelectField({ label, options, value, onChange, ...name }: SelectFieldProps) {
  const id = useId();
  return (
    <Field id={id} errorId="" label={label}>
      <select
        {...name}
        id={id}
        className="vl-input"
        value={value}
        onChange={(event) => onChange(event.currentTarget.value)}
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
