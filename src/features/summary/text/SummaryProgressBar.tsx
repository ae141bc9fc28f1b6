import { clamp } from '#base/clamp.ts';
import './summaryText.css';

interface SummaryProgressBarProps {
  value: number;
  total: number;
  /** Label for screen readers, such as "Done". */
  label?: string;
}

/** Shows how many of several items are done. */
export function SummaryProgressBar({ value, total, label }: SummaryProgressBarProps) {
  const percent = total > 0 ? clamp((value * 100) / total, 0, 100) : 0;
  return (
    <div
      role="progressbar"
      aria-label={label}
      aria-valuemin={0}
      aria-valuemax={total}
      aria-valuenow={clamp(value, 0, total)}
      className="vl-summary-progress"
    >
      <span style={{ width: `${percent}%` }} />
    </div>
  );
}
