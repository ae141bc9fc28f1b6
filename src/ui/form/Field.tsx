import type { ReactNode } from 'react';

interface FieldProps {
  id: string;
  errorId: string;
  label?: ReactNode;
  error?: ReactNode;
  children: ReactNode;
}

/** Shows a label above a control, and an error message below it. */
export function Field({ id, errorId, label, error, children }: FieldProps) {
  return (
    <div className="flex w-full flex-col gap-1.5">
      {label && (
        <label className="vl-label" htmlFor={id}>
          {label}
        </label>
      )}
      {children}
      {error && (
        <p className="vl-field-error" id={errorId}>
          {error}
        </p>
      )}
    </div>
  );
}
