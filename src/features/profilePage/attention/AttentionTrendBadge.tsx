/*
 * Shows a trend as an icon or, for `new`, as a short text. Both are hidden from screen readers,
 * which get a translated description instead.
 */
import { useTranslation } from '#texts/texts.ts';
import { ArrowDownIcon, ArrowUpIcon, MinusIcon } from '#ui/icons/icons.ts';
import type { AttentionTrend } from './focusRows.ts';

/**
 * Lacks `new`, so that value must be handled before the lookup.
 */
const icons = { up: ArrowUpIcon, down: ArrowDownIcon, flat: MinusIcon };

/** Whether the user speaks more or less about a topic than before. */
export function AttentionTrendBadge({ trend }: { trend?: AttentionTrend | undefined }) {
  const { t } = useTranslation();
  // Without a trend, an empty element still takes the badge's place.
  if (!trend) return <span className="vl-attention-trend" />;
  const Icon = trend === 'new' ? undefined : icons[trend];
  return (
    <span className="vl-attention-trend" data-trend={trend}>
      {Icon ? (
        <Icon size={13} strokeWidth={2.4} aria-hidden />
      ) : (
        <span aria-hidden>{t('profile.attentionFocus.newTrend')}</span>
      )}
      <span className="sr-only">{t(`profile.attentionFocus.trends.${trend}`)}</span>
    </span>
  );
}
