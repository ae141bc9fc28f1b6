/*
 * Renders the sections in one column, each under its number and kind, and keeps a poster sheet
 * next to them. A card inside the context passes its quote to `setQuote`, which opens the sheet
 * with that text. Task changes are not kept here but go up to the parent, which sends new sections
 * down.
 */
import { useState } from 'react';
import { QuotePosterSheet } from '#features/sharing/QuotePosterSheet.tsx';
import { QuotePosterContext } from '#features/summary/card/contexts.ts';
import { SummaryColumns } from '#features/summary/card/SummaryColumns.tsx';
import { SummarySectionView } from '#features/summary/card/SummarySectionView.tsx';
import type { ChangeTaskStatus } from '#features/summary/sections/TodoSection.tsx';
import { getPublicSiteOrigin } from '#hosts/facts.ts';
import type { SummarySection } from '#models/summary/records.ts';

interface FinalCardsProps {
  sections: readonly SummarySection[];
  onTaskStatusChange: ChangeTaskStatus;
}

/** Shows a final summary with a section of each kind. Quotes can be shared as posters. */
export function FinalCards({ sections, onTaskStatusChange }: FinalCardsProps) {
  // One string holds both the text and whether the sheet is open: empty means closed. Closing
  // therefore also clears the quote, and an empty quote can't open the sheet.
  const [quote, setQuote] = useState('');
  return (
    <>
      <QuotePosterContext value={setQuote}>
        <SummaryColumns
          layout="single"
          sections={sections}
          renderSection={(section, index) => (
            <>
              <p className="mb-1 text-xs text-muted">{`${index + 1}. ${section.kind}`}</p>
              <SummarySectionView
                section={section}
                index={index}
                onTaskStatusChange={onTaskStatusChange}
              />
            </>
          )}
        />
      </QuotePosterContext>
      <QuotePosterSheet
        open={quote !== ''}
        onClose={() => setQuote('')}
        momentId={0}
        title="纪要卡片总览"
        quote={quote}
        presetShareUrl={`${getPublicSiteOrigin()}/s/demo`}
      />
    </>
  );
}
