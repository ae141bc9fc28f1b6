/*
 * Renders one memory as a card with an icon, its scope and day, a headline, and an optional
 * comparison. If the memory has a playback, the card also links to the transcript of that moment
 * in the timeline. The card keeps no state, and everything it shows comes from the item.
 */
import { Link } from 'react-router';
import { appRoutes } from '#routing/paths.ts';
import { dateOfIsoDayKey } from '#texts/isoDayKey.ts';
import { currentLocale } from '#texts/languages.ts';
import { useTranslation } from '#texts/texts.ts';
import { ArrowUpRightIcon, CalendarDaysIcon, CalendarHeartIcon } from '#ui/icons/icons.ts';
import type { TemporalRecallItem } from '#features/profile/temporalRecall.ts';

/**
 * Falls back to the raw key if it doesn't give a date, so the card still names a day.
 */
function dayText(day: string): string {
  const date = dateOfIsoDayKey(day);
  const fields = { year: 'numeric', month: 'long', day: 'numeric' } as const;
  return date ? date.toLocaleDateString(currentLocale(), fields) : day;
}

/**
 * Expects a playback that exists, so the card checks for one before it calls this.
 */
function playbackPath({ moment_id, start_ms }: NonNullable<TemporalRecallItem['playback']>) {
  const place = new URLSearchParams({ id: String(moment_id), tab: 'transcript' });
  // A start of 0 is treated like a missing one and adds nothing to the query.
  if (start_ms) place.set('start_ms', String(start_ms));
  return `${appRoutes.timeline}?${place}`;
}

/** A day of the past that today brings to mind. */
export function RecallCard({ item }: { item: TemporalRecallItem }) {
  const { t } = useTranslation();
  const { scope, occurred_on, headline, comparison, playback } = item;
  // The end of the scope chooses the icon, so each scope that ends in "year" shares the heart.
  const ScopeIcon = scope.endsWith('year') ? CalendarHeartIcon : CalendarDaysIcon;
  return (
    <article className="vl-recall">
      <span className="vl-recall__badge">
        <ScopeIcon size={18} />
      </span>
      <div className="grid min-w-0 content-start gap-1">
        <p className="text-xs text-muted">
          {t(`profile.temporalRecallScopes.${scope}`)} · {dayText(occurred_on)}
        </p>
        <h3 className="font-semibold">{headline}</h3>
        {comparison && <p className="text-muted">{comparison}</p>}
        {playback && (
          <Link className="vl-recall__play" to={playbackPath(playback)}>
            {t('profile.temporalRecallPlayback')}
            <ArrowUpRightIcon size={13} />
          </Link>
        )}
      </div>
    </article>
  );
}
