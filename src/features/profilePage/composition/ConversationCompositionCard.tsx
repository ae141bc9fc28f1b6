/*
 * Shows one month of conversation purposes as a donut beside a list of rows, below a switcher for
 * the month. The card keeps no state of its own: the month and the selected purpose arrive as
 * props, and every choice goes back to the parent through a callback. The donut and the rows are
 * fed from the same sorted shares, so a purpose has the same place and the same selection in both.
 * Loading and error decide what the body shows only while the composition is undefined, so data
 * that has arrived stays visible during a reload.
 */
import type { ReactNode } from 'react';
import type {
  ConversationComposition,
  ConversationFunction,
} from '#features/profile/conversationComposition.ts';
import { formatPercent } from '#i18n/formatPercent.ts';
import { currentLocale } from '#i18n/languages.ts';
import { useTranslation } from '#i18n/texts.ts';
import { Button } from '#ui/base/Button.tsx';
import { cn } from '#ui/base/cn.ts';
import { EmptyState } from '#ui/common/EmptyState.tsx';
import { AudioLinesIcon, ChevronLeftIcon, ChevronRightIcon, MicIcon } from '#ui/icons/icons.ts';
import { LoadFailedView } from '#ui/status/LoadFailedView.tsx';
import { Skeleton } from '#ui/status/Skeleton.tsx';
import { compositionToneClasses, displayShares } from './compositionArcs.ts';
import { CompositionDonut } from './CompositionDonut.tsx';
import { currentMonthKey, dateOfMonthKey, shiftMonthKey } from './monthKey.ts';
import './composition.css';

interface ConversationCompositionCardProps {
  /** Null if there is no data for the month. Undefined until the data has loaded. */
  composition?: ConversationComposition | null;
  /** A month such as "2026-03". */
  month: string;
  /**
   * Receives the key of the wanted month, in the same form as `month`. The parent must pass it
   * back as `month`, or the card keeps showing the old one.
   */
  onMonthChange: (month: string) => void;
  selectedFunction: ConversationFunction;
  onSelectFunction: (selected: ConversationFunction) => void;
  /**
   * If there is already a composition, this only marks the section as busy and announces the
   * loading at the month's name.
   */
  loading?: boolean;
  error?: unknown;
  onRetry?: () => unknown;
  /** Called by a button that is shown only if there is no data. */
  onRecord?: () => void;
}

/** Shows the purposes of the user's conversations in a month. */
export function ConversationCompositionCard({
  composition,
  month,
  onMonthChange,
  selectedFunction,
  onSelectFunction,
  loading = false,
  error,
  onRetry,
  onRecord,
}: ConversationCompositionCardProps) {
  const { t } = useTranslation();

  // The order of the checks matters. Loading is tested before the error, so the placeholder wins
  // if both are set. Null passes both checks, because it means that the month was loaded and has
  // no data.
  function body(): ReactNode {
    if (composition === undefined && loading) return <Placeholder />;
    if (composition === undefined && error !== undefined) {
      const message = t('profile.composition.unavailable');
      return <LoadFailedView message={message} cause={error} onRetry={onRetry} />;
    }
    // Catches null, an undefined composition with neither loading nor error, and a duration of 0.
    // Below this line the composition is set and has a duration.
    if (!composition?.expression_duration_ms) return <NothingSaid onRecord={onRecord} />;
    // Purposes missing from the data are added with 0 percent, so the list has a row for each
    // purpose and `shares[0]` exists even if `function_shares` is empty.
    const shares = displayShares(composition.function_shares);
    // Bars are measured against the largest share, not against 100. Shares of 40 and 20 give
    // widths of 100% and 50%. The lower limit of 1 avoids dividing 0 by 0 if all shares are 0.
    const largest = Math.max(1, shares[0]!.percent);
    return (
      <div className="vl-composition__chart">
        <CompositionDonut shares={shares} selected={selectedFunction} onSelect={onSelectFunction} />
        <ul className="grid w-full gap-0.5">
          {shares.map(({ function: purpose, percent }, index) => (
            <li key={purpose}>
              <button
                type="button"
                className={cn('vl-composition__row', compositionToneClasses[purpose])}
                style={{ '--pd-i': index }}
                aria-pressed={purpose === selectedFunction}
                onClick={() => onSelectFunction(purpose)}
              >
                <i className="vl-composition__dot" />
                <span className="min-w-0 truncate">
                  {t(`profile.composition.functions.${purpose}`)}
                </span>
                <span className="vl-composition__bar">
                  <i style={{ width: `${(percent / largest) * 100}%` }} />
                </span>
                <span className="text-end tabular-nums">{formatPercent(percent)}</span>
              </button>
            </li>
          ))}
        </ul>
      </div>
    );
  }

  return (
    <section className="vl-composition" aria-busy={loading} aria-labelledby="composition-title">
      <header className="vl-composition__head">
        <h2 id="composition-title">
          <AudioLinesIcon size={18} />
          {t('profile.composition.title')}
        </h2>
        <MonthSwitcher month={month} onMonthChange={onMonthChange} loading={loading} />
      </header>
      {body()}
    </section>
  );
}

interface MonthSwitcherProps {
  month: string;
  onMonthChange: (month: string) => void;
  loading: boolean;
}

/**
 * Steps by one month from the `month` prop. The next button is disabled from the current month on.
 * Its check compares the keys as text, which works because the year comes first and the month has
 * two digits: "2025-12" sorts before "2026-03".
 */
function MonthSwitcher({ month, onMonthChange, loading }: MonthSwitcherProps) {
  const { t } = useTranslation();
  // `format` can be taken out of the formatter because Intl returns it already bound to it.
  const { format } = new Intl.DateTimeFormat(currentLocale(), { month: 'long', year: 'numeric' });
  const shown = dateOfMonthKey(month);
  // The names include the year that is shown, so they are as wide as the visible name can become
  // within that year.
  const year = Array.from({ length: 12 }, (_, index) =>
    format(new Date(shown.getFullYear(), index, 1)),
  );
  const name = format(shown);
  // `as const` keeps the literal types. Otherwise both values would widen to plain strings.
  const buttonProps = { variant: 'ghost', size: 'icon-sm' } as const;
  return (
    <div className="-mx-1 flex items-center">
      <Button
        {...buttonProps}
        aria-label={t('profile.composition.previousMonth')}
        onClick={() => onMonthChange(shiftMonthKey(month, -1))}
      >
        <ChevronLeftIcon size={16} />
      </Button>
      <span
        className="vl-composition__month"
        data-loading={loading || undefined}
        aria-label={loading ? `${name} · ${t('common.loading')}` : undefined}
        role={loading ? 'status' : undefined}
      >
        {/* Render the names of all months invisibly. The widest name sets the width, so that the buttons don't move when
           the month changes. */}
        {year.map((each) => (
          <span key={each} aria-hidden className="invisible">
            {each}
          </span>
        ))}
        <span>{name}</span>
      </span>
      <Button
        {...buttonProps}
        aria-label={t('profile.composition.nextMonth')}
        disabled={month >= currentMonthKey()}
        onClick={() => onMonthChange(shiftMonthKey(month, 1))}
      >
        <ChevronRightIcon size={16} />
      </Button>
    </div>
  );
}

/**
 * An `output` element has the role of a status, so its label can be announced although the shapes
 * inside have no text.
 */
function Placeholder() {
  const { t } = useTranslation();
  return (
    <output className="vl-composition__chart" aria-label={t('common.loading')}>
      <span className="vl-composition__ring animate-pulse" />
      <span className="grid w-full gap-4">
        <Skeleton className="h-4 w-full" />
        <Skeleton className="h-4 w-4/5" />
        <Skeleton className="h-4 w-3/5" />
      </span>
    </output>
  );
}

/**
 * Without `onRecord` there is nothing to offer, so only the compact empty state appears. Otherwise
 * the ring shows 0 minutes above a hint and a button for recording.
 */
function NothingSaid({ onRecord }: { onRecord?: () => void }) {
  const { t } = useTranslation();
  const title = t('profile.composition.empty');
  if (!onRecord) return <EmptyState compact icon={AudioLinesIcon} title={title} />;
  return (
    <div className="grid justify-items-center gap-3 py-2 text-center text-pretty text-muted">
      <span className="vl-composition__ring" role="img" aria-label={title}>
        {t('record.activity.durationMinutes', { minutes: 0 })}
      </span>
      <p>{t('profile.composition.coldHint')}</p>
      <Button size="sm" onClick={onRecord}>
        <MicIcon size={14} />
        {t('profile.recordNow')}
      </Button>
    </div>
  );
}
