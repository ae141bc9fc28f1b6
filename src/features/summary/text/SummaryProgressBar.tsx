import './summaryText.css';

interface SummaryProgressBarProps {
  value: number;
  total: number;
  /** What is counted. */
  label?: string;
}

const between = (value: number, least: number, most: number) =>
  Math.min(Math.max(value, least), most);

/** How many of several things are done. */
export function SummaryProgressBar({ value, total, label }: SummaryProgressBarProps) {
  const percent = total > 0 ? between((value * 100) / total, 0, 100) : 0;
  return (
    <div
      // oxlint-disable-next-line jsx-a11y/prefer-tag-over-role -- a progress element takes no colours of the skin
      role="progressbar"
      aria-label={label}
      aria-valuemin={0}
      aria-valuemax={total}
      aria-valuenow={between(value, 0, total)}
      className="vl-summary-progress"
    >
      <span style={{ width: `${percent}%` }} />
    </div>
  );
}
