import type { ReactNode } from 'react';
import { useTranslation } from '#i18n/texts.ts';
import { IconButton } from '#ui/base/IconButton.tsx';
import { ChevronLeftIcon } from '#ui/icons/icons.ts';
import { monthTitle } from './monthGrid.ts';

interface MonthHeadProps {
  /** Any date in the displayed month. */
  month: Date;
  /** Called with the first day of the previous or next month. */
  onMonthChange: (month: Date) => void;
  /** Shown between the name of the month and the arrow buttons. */
  children?: ReactNode;
}

/** The name of the displayed month, with buttons for the previous and next month. */
export function MonthHead({ month, onMonthChange, children }: MonthHeadProps) {
  const { t } = useTranslation();
  const turn = (months: number) =>
    onMonthChange(new Date(month.getFullYear(), month.getMonth() + months, 1));
  return (
    <div className="mb-1 flex min-h-8 flex-wrap items-center justify-end gap-0.5">
      <span className="vl-cal-month" aria-live="polite">
        {monthTitle(month)}
      </span>
      {children}
      <IconButton
        className="vl-cal-turn vl-reach"
        aria-label={t('timeline.prevMonth')}
        onClick={() => turn(-1)}
      >
        <ChevronLeftIcon size={16} />
      </IconButton>
      <IconButton
        className="vl-cal-turn vl-reach"
        aria-label={t('timeline.nextMonth')}
        onClick={() => turn(1)}
      >
        <ChevronLeftIcon size={16} className="rotate-180" />
      </IconButton>
    </div>
  );
}
