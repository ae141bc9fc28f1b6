import { formatPercent } from '#texts/formatPercent.ts';
import { AttentionTrendBadge } from './AttentionTrendBadge.tsx';
import type { AttentionFocusRow } from './focusRows.ts';
import './attention.css';

interface AttentionRowsProps {
  rows: readonly AttentionFocusRow[];
  selectedId?: string;
  onSelect: (id: string) => void;
  /** Of the element that shows the words of the selected topic. */
  cloudId: string;
  hasTrends: boolean;
}

/** Topics with their shares, each of which can be looked into. */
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
