/*
 * Turns the references behind a suggestion into a short list of quotations. Each reference is
 * handed on by itself, so the button beside a quote opens the source of just that quote.
 */
import { ClampedMarkdown } from '../text/ClampedMarkdown.tsx';
import { ReferenceEvidence, type Reference } from './ReferenceEvidence.tsx';

interface SuggestionEvidenceQuotesProps {
  evidence: readonly Reference[];
  limit?: number;
  showLinks?: boolean;
}

/** Shows the first quotes on which a suggestion is based, each with a link to its source. */
export function SuggestionEvidenceQuotes({
  evidence,
  limit = 3,
  showLinks = true,
}: SuggestionEvidenceQuotesProps) {
  // References without a quote are removed before the cut, so they use up none of the limit: of
  // five references whose first has no quote, a limit of 3 shows the second to the fourth.
  const quoted = evidence.filter(({ quote }) => quote).slice(0, limit);
  if (quoted.length === 0) return null;
  return (
    <ul className="grid gap-2">
      {quoted.map((each, index) => (
        <li key={index} className="flex items-start gap-2">
          <blockquote className="min-w-0 flex-1 border-l-2 border-line-strong/50 pl-3 text-muted">
            <ClampedMarkdown text={each.quote!} />
          </blockquote>
          {showLinks && <ReferenceEvidence evidence={[each]} />}
        </li>
      ))}
    </ul>
  );
}
