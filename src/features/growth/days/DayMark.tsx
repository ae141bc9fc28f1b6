import { cn } from '#ui/base/cn.ts';
import { CheckIcon } from '#ui/icons/icons.ts';
import { fullDayText } from './growthDay.ts';

interface DayMarkProps {
  day: string;
  isToday: boolean;
  /** Text for screen readers. Set only if the user has checked in on this day. */
  checkedText?: string;
  className?: string;
}

/** Shows a day of the month, with a check mark if the user has checked in. */
export const DayMark = ({ day, isToday, checkedText, className }: DayMarkProps) => (
  <span
    className={cn(
      'relative mx-auto grid size-9 place-items-center rounded-full text-sm tabular-nums',
      checkedText ? 'bg-accent text-accent-foreground' : className,
      isToday && !checkedText && 'outline-2 outline-accent',
    )}
  >
    <time dateTime={day} aria-label={fullDayText(day)}>
      {Number(day.slice(-2))}
    </time>
    {checkedText && (
      <span className="absolute -right-1 -bottom-1 grid size-4 place-items-center rounded-full bg-panel text-accent">
        <CheckIcon size={12} strokeWidth={3} />
        <span className="sr-only">{checkedText}</span>
      </span>
    )}
  </span>
);
