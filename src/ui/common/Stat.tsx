import type { ReactNode } from 'react';

interface StatProps {
  label: ReactNode;
  /** Undefined if there is no number yet. In that case `unit` holds a text that says so. */
  value?: ReactNode;
  unit?: ReactNode;
  extra?: ReactNode;
}

/** A row of numbers. Each number is a `Stat`. */
export const StatList = ({ children }: { children: ReactNode }) => (
  <dl className="vl-u2-stats">{children}</dl>
);

export function Stat({ label, value, unit, extra }: StatProps) {
  return (
    <div className="vl-u2-stat">
      <dt className="vl-u2-stat__label">{label}</dt>
      <dd className="vl-u2-stat__value">
        {value !== undefined && <strong>{value}</strong>}
        {unit && <span className="vl-u2-stat__unit">{unit}</span>}
        {extra}
      </dd>
    </div>
  );
}
