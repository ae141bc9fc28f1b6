/*
 * Shows quotes, each with a footer for the speaker, the context and a share button. The button
 * depends on a function from `QuotePosterContext`, so the surrounding page decides whether quotes
 * can be turned into posters. A click passes the text of the quote to that function.
 */
import { useContext } from 'react';
import { useTranslation } from '#i18n/texts.ts';
import type { QuoteItem, SummarySection } from '#models/summary/records.ts';
import { IconButton } from '#ui/base/IconButton.tsx';
import { Share2Icon } from '#ui/icons/icons.ts';
import { QuotePosterContext } from '../card/contexts.ts';
import { SummarySectionShell } from '../card/SummarySectionShell.tsx';
import { EvidenceBlock } from '../evidence/EvidenceBlock.tsx';
import { AnnotatedField } from '../text/AnnotatedField.tsx';
import { ParticipantChip } from '../text/ParticipantChip.tsx';
import './quotes.css';

function Footer({ quote }: { quote: QuoteItem }) {
  const { t } = useTranslation();
  // Has no value where posters are not offered; the button is then left out.
  const openPoster = useContext(QuotePosterContext);
  const { content, speaker, context } = quote;
  // Avoids an empty footer. A poster function alone is enough to keep it, so a quote without
  // speaker and context can still be shared.
  if (!speaker && !context && !openPoster) return null;
  return (
    <footer className="vl-final-summary-quote__footer">
      <div className="vl-final-summary-quote__meta">
        {speaker && <ParticipantChip name={speaker} label="" />}
        {context && (
          <span className="vl-final-summary-quote__context">
            <AnnotatedField of={quote} field="context" />
          </span>
        )}
      </div>
      {openPoster && (
        <IconButton
          className="vl-final-summary-quote__share vl-reach"
          data-vl-export-hide=""
          aria-label={t('quotePoster.create')}
          onClick={(event) => {
            // Prevents the default action that the click may have in an enclosing element, such as
            // a link or a `summary`.
            event.preventDefault();
            // Keeps the click from the handlers of enclosing components, as the button lies inside
            // an evidence block.
            event.stopPropagation();
            // Passes the quote text alone, without speaker or context.
            openPoster(content);
          }}
        >
          <Share2Icon size={16} />
        </IconButton>
      )}
    </footer>
  );
}

/**
 * A quote has at most one source, whereas the evidence block takes a list. A missing source
 * therefore becomes an empty list.
 */
export const QuotesSection = ({ section }: { section: SummarySection<'quotes'> }) => (
  <SummarySectionShell section={section} count={section.quotes.length}>
    <div className="vl-final-summary-quotes">
      {section.quotes.map((quote, index) => (
        <EvidenceBlock
          key={index}
          sources={quote.source ? [quote.source] : []}
          className="vl-final-summary-quote"
        >
          <blockquote>
            <p className="vl-final-summary-quote__text">
              <AnnotatedField of={quote} field="content" />
            </p>
            <Footer quote={quote} />
          </blockquote>
        </EvidenceBlock>
      ))}
    </div>
  </SummarySectionShell>
);
