/*
 * Draws the days as columns of weeks, with as many weeks as the measured width allows. The width
 * decides the number of weeks, the weeks decide the grid, and the grid gives the month labels, the
 * squares and the one square that the Tab key reaches. From there the arrow keys move the focus,
 * and a click passes the day to the parent.
 */
import type { KeyboardEvent } from 'react';
import { currentLocale } from '#i18n/languages.ts';
import { useTranslation } from '#i18n/texts.ts';
import { useElementWidth } from '#ui/geometry/useElementWidth.ts';
import { PageSection } from '#ui/page/PageSection.tsx';
import { activityGrid, cellGap, fittingWeeks, type GridDay, mostWeeks } from './activityGrid.ts';
import type { ActivityDayStats } from './records.ts';
import './heatmap.css';

interface ActivityHeatmapCardProps {
  days: readonly ActivityDayStats[];
  onSelectDay: (day: string) => void;
  /** The highest number of weeks. A narrow card shows fewer. */
  maxWeeks?: number;
}

/**
 * The same five values as the intensity of a day, used for the scale below the squares.
 */
const levels = [0, 1, 2, 3, 4];
/**
 * Steps in the flat sequence of day buttons. A column holds seven days from Monday on, so a move
 * to the column on the left is seven buttons back.
 */
const daysTowards: Partial<Record<string, number>> = {
  ArrowUp: -1,
  ArrowDown: 1,
  ArrowLeft: -7,
  ArrowRight: 7,
};

/** Moves the focus by a day or a week with the arrow keys. Days without activity are skipped. */
function moveByKeys(event: KeyboardEvent<HTMLElement>) {
  const step = daysTowards[event.key];
  // Other keys, such as Tab and Enter, keep what the browser does with them.
  if (!step) return;
  event.preventDefault();
  const days = [...event.currentTarget.querySelectorAll('button')];
  // The order of the buttons in the page is the order of the days, so the index can be used for
  // counting days.
  let next = days.indexOf(event.target as HTMLButtonElement) + step;
  // After the first jump the search goes on by single days, also for a jump of a week. ArrowLeft
  // from button 20 tries 13, and if that is disabled 12, then 11. Beyond either end there is no
  // button: the loop stops and the focus stays where it was.
  while (days[next]?.disabled) next += Math.sign(step);
  days[next]?.focus();
}

/** Shows a square for each day. The more activity, the darker the square. */
export function ActivityHeatmapCard({
  days,
  onSelectDay,
  maxWeeks = mostWeeks,
}: ActivityHeatmapCardProps) {
  const { t } = useTranslation();
  const [measure, width] = useElementWidth();
  const weeks = Math.min(fittingWeeks(width), maxWeeks);
  const grid = activityGrid(days, weeks);
  // The squares share the width that is left after the gaps. With 860 pixels, 51 weeks fit and
  // have 50 gaps of 4 pixels, so a square is (860 - 200) / 51, about 12.9 pixels wide.
  const cell = Math.max(0, (width - (weeks - 1) * cellGap) / weeks);
  const months = grid.flatMap(({ month }, week) => (month ? [{ month, week }] : []));
  // The latest day with activity is the single Tab stop. It is later compared by identity, which
  // works because the squares are drawn from the same grid objects.
  const reached = grid.flatMap((week) => week.days).findLast(({ intensity }) => intensity > 0);
  // Days are parsed as midnight in UTC, so they are formatted in UTC as well. Otherwise the names
  // could be a day off.
  const format = (fields: Intl.DateTimeFormatOptions) =>
    new Intl.DateTimeFormat(currentLocale(), { ...fields, timeZone: 'UTC' });
  const monthName = format({ month: 'short' });
  const dayName = format({ weekday: 'short', month: 'short', day: 'numeric' });

  // The minutes are rounded, so 90 seconds are read out as 2 minutes.
  const nameOf = ({ day, intensity, recording_seconds }: GridDay) =>
    t(intensity > 0 ? 'record.activity.dayTitle' : 'record.activity.dayTitleEmpty', {
      day: dayName.format(Date.parse(day)),
      minutes: Math.round(recording_seconds / 60),
    });
  const square = (day: GridDay) => {
    // Days after today fill up the last column. They get no name, are hidden from screen readers
    // and can't be clicked.
    const name = day.isFuture ? undefined : nameOf(day);
    return (
      <button
        key={day.day}
        type="button"
        className="vl-heatmap__day"
        data-level={day.intensity}
        data-today={day.isToday || undefined}
        data-future={day.isFuture || undefined}
        aria-hidden={day.isFuture || undefined}
        aria-label={name}
        data-tooltip={name}
        disabled={day.isFuture || day.intensity === 0}
        tabIndex={day === reached ? 0 : -1}
        onClick={() => onSelectDay(day.day)}
      />
    );
  };

  return (
    <PageSection title={t('record.activity.title', { weeks })}>
      <div className="vl-heatmap" style={{ '--vl-heatmap-cell': `${cell}px` }}>
        <div className="vl-heatmap__weekdays" aria-hidden>
          <span>{t('record.activity.weekdayShort.0')}</span>
          <span>{t('record.activity.weekdayShort.2')}</span>
          <span>{t('record.activity.weekdayShort.4')}</span>
        </div>
        <div ref={measure} className="vl-heatmap__timeline">
          <div className="vl-heatmap__months" aria-hidden>
            {months.map(({ month, week }, index) => {
              // A label reaches up to the next label, or to the last week. In four weeks with
              // labels at 0 and 2, both span two columns. The first week has a month in every
              // grid, so the labels start at the first column.
              const weeksOfMonth = (months[index + 1]?.week ?? weeks) - week;
              return (
                <span key={week} style={{ gridColumn: `span ${weeksOfMonth}` }}>
                  {monthName.format(Date.UTC(2000, month - 1))}
                </span>
              );
            })}
          </div>
          {/* oxlint-disable-next-line jsx-a11y/no-noninteractive-element-interactions -- the keys come from its days */}
          <fieldset
            aria-label={t('record.activity.aria', { weeks })}
            className="vl-heatmap__weeks"
            onKeyDown={moveByKeys}
          >
            {grid.map((week) => (
              <div key={week.monday} className="vl-heatmap__week">
                {week.days.map(square)}
              </div>
            ))}
          </fieldset>
        </div>
      </div>
      <div className="vl-heatmap__foot">
        <span>{t('record.activity.selectHint')}</span>
        <span className="vl-heatmap__scale" aria-hidden>
          {t('record.activity.less')}
          {levels.map((level) => (
            <span key={level} className="vl-heatmap__swatch" data-level={level} />
          ))}
          {t('record.activity.more')}
        </span>
      </div>
    </PageSection>
  );
}
