import { cn } from '#ui/base/cn.ts';

interface UploadProgressProps {
  label: string;
  /** Without it something moves, but nobody knows how far. */
  percent?: number;
}

export const UploadProgress = ({ label, percent }: UploadProgressProps) => (
  <div
    // oxlint-disable-next-line jsx-a11y/prefer-tag-over-role -- a progress element cannot pulse
    role="progressbar"
    aria-label={label}
    aria-valuemin={0}
    aria-valuemax={100}
    aria-valuenow={percent}
    className="h-1 overflow-hidden rounded-full bg-surface"
  >
    <span
      style={{ width: `${percent ?? 100}%` }}
      className={cn(
        'block h-full rounded-full bg-accent transition-[width] duration-300',
        percent === undefined && 'opacity-50 motion-safe:animate-pulse',
      )}
    />
  </div>
);
