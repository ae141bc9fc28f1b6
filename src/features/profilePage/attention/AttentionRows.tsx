/*
 * Draws one button per topic with its name, share, optional trend and a proportional bar. The
 * component keeps no state: the pressed button follows from `selectedId`, and a click only reports
 * the row's id to the parent.
 */
import { formatPercent } from '#i18n/formatPercent.ts';
import { useTranslation } from '#i18n/texts.ts';
import { ArrowDownIcon, ArrowUpIcon, MinusIcon } from '#ui/icons/icons.ts';
import type { AttentionFocusRow, AttentionTrend } from './focusRows.ts';
import './attention.css';

/**
 * Has no entry for `new`, which is shown as a text instead. A further trend value needs an icon
 * here or its own case in the badge.
 */
const icons = { up: ArrowUpIcon, down: ArrowDownIcon, flat: MinusIcon };

/** Shows whether the user talks more or less about a topic than before. */
function AttentionTrendBadge({ trend }: { trend?: AttentionTrend | undefined }) {
  const { t } = useTranslation();
  // The empty element keeps the trend's place in a row without a trend, so that the row has the
  // same children as its neighbours.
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

interface AttentionRowsProps {
  /**
   * Rendered in the given order. `bar` is a fraction, so 0.5 becomes a width of 50%, and 0 draws
   * no bar. An undefined share appears as a dash, unlike a share of 0.
   */
  rows: readonly AttentionFocusRow[];
  selectedId?: string;
  onSelect: (id: string) => void;
  /** Id of the element that shows the terms of the selected topic. */
  cloudId: string;
  hasTrends: boolean;
}

/** Lists the topics with their shares, and lets the user select one. */
export const AttentionRows = ({
  rows,
  selectedId,
  onSelect,
  cloudId,
  hasTrends,
}: AttentionRowsProps) => (
  <ul className="vl-attention-rows">
    {rows.map(({ id, name, share, bar, trend }) => (
      <li key={id}>
        <button
          type="button"
          aria-pressed={id === selectedId}
          aria-controls={cloudId}
          onClick={() => onSelect(id)}
        >
          <span className="vl-attention-rows__name">{name}</span>
          <span className="vl-attention-rows__share">
            {share === undefined ? '—' : formatPercent(share)}
          </span>
          {hasTrends && <AttentionTrendBadge trend={trend} />}
          <span className="vl-attention-rows__bar">
            {bar > 0 && <span style={{ width: `${bar * 100}%` }} />}
          </span>
        </button>
      </li>
    ))}
  </ul>
);
