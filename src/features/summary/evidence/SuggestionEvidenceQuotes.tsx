import type { ProfileEvidence } from '#features/people/evidence.ts';
import { ClampedMarkdown } from '../text/ClampedMarkdown.tsx';
import { ReferenceEvidence } from './ReferenceEvidence.tsx';

interface SuggestionEvidenceQuotesProps {
  evidence: readonly ProfileEvidence[];
  /** How many quotes are shown at most. */
  limit?: number;
  /** Each quote leads to where it was said. */
  showLinks?: boolean;
}

/** The words that something known of the user, or suggested to them, rests on. */
export function SuggestionEvidenceQuotes({
  evidence,
  limit = 3,
  showLinks = true,
}: SuggestionEvidenceQuotesProps) {
  const quoted = evidence.filter(({ quote }) => quote).slice(0, limit);
  if (quoted.length === 0) return null;
  return (
    <ul className="grid gap-2">
      {quoted.map((each, place) => (
        <li key={place} className="flex items-start gap-1.5">
          <blockquote className="min-w-0 border-s-2 border-line ps-3 text-[0.8125rem] text-muted">
            <ClampedMarkdown text={each.quote!} />
          </blockquote>
          {showLinks && <ReferenceEvidence evidence={[each]} />}
        </li>
      ))}
    </ul>
  );
}
