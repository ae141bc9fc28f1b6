import { TrendingDownIcon, TrendingUpIcon } from '#ui/icons/icons.ts';

/** By how many per cent more or less was recorded than in the week before. */
export function WeeklyChange({ change = 0 }: { change?: number | undefined }) {
  if (change === 0) return null;
  const Icon = change > 0 ? TrendingUpIcon : TrendingDownIcon;
  return (
    <span className="vl-week-change" data-trend={change > 0 ? 'up' : 'down'}>
      <Icon size={12} aria-hidden />
      {change > 0 ? '+' : '−'}
      {Math.abs(change)}%
    </span>
  );
}
