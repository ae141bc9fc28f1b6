import { cn } from '#ui/base/cn.ts';

interface ProgressBarProps {
  label: string;
  /** Undefined if the progress isn't known. The bar then shows a moving animation. */
  percent?: number;
}

/** A progress bar. Some of the bar is always filled, so that work that has only begun is visible, too. */
export const ProgressBar = ({ label, percent }: ProgressBarProps) => (
  <div
    role="progressbar"
    aria-label={label}
    aria-valuemin={0}
    aria-valuemax={100}
    aria-valuenow={percent}
    className="h-1 overflow-hidden rounded-full bg-surface forced-colors:border"
  >
    <span
      style={{ width: percent === undefined ? undefined : `${Math.max(4, percent)}%` }}
      className={cn(
        'block h-full rounded-full bg-accent-dark forced-colors:bg-[Highlight] transition-[width] duration-300',
        percent === undefined &&
          'opacity-50 motion-safe:w-1/3 motion-safe:animate-[vl-progress-passes_1.5s_ease-in-out_infinite]',
      )}
    />
  </div>
);
