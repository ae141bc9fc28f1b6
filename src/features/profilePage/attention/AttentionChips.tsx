/*
 * Renders terms as a list, sorted by descending weight on a copy, so the caller's array keeps its
 * order.
 */
import { useTranslation } from '#texts/texts.ts';
import type { AttentionTerm } from './bubbleLayout.ts';

interface AttentionChipsProps {
  axisName: string;
  terms: readonly AttentionTerm[];
}

/**
 * Compared with the index after sorting, so positions 0 to 2 get `data-top`. Later items get
 * undefined, for which React omits the attribute.
 */
const topTerms = 3;

/** The words of a topic, the heaviest first. */
export function AttentionChips({ axisName, terms }: AttentionChipsProps) {
  const { t } = useTranslation();
  return (
    <ul
      className="vl-attention-chips"
      aria-label={t('profile.attentionCloudAria', { name: axisName })}
    >
      {terms
        .toSorted((one, other) => other.weight - one.weight)
        .map(({ term, mention_count }, index) => (
          <li key={term} data-top={index < topTerms || undefined}>
            {term}
            {mention_count > 0 && <small>{mention_count}</small>}
          </li>
        ))}
    </ul>
  );
}
