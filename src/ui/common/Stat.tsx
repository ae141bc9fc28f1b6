import type { ReactNode } from 'react';

interface StatProps {
  label: ReactNode;
  /** Absent where there is nothing to count yet, which `unit` then says. */
  value?: ReactNode;
  unit?: ReactNode;
  extra?: ReactNode;
}

/** A row of figures, each a `Stat`. */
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
