/*
 * Renders the summary card and its loading skeletons as specimens for the demo page. The sample
 * goes through the same reply parser as the document type, and the callback that the context
 * offers to the card does nothing.
 */
import { useState } from 'react';
import { QuotePosterContext } from '#features/summary/card/contexts.ts';
import { SampleSummaryCard } from '#features/summary/card/SampleSummaryCard.tsx';
import { parseSummaryDocumentReply } from '#features/summary/documents/documentReply.ts';
import { SummarySkeleton } from '#features/summary/SummarySkeleton.tsx';
import { Specimens } from '../Specimens.tsx';
import { sampleSections } from './sampleSections.ts';

/**
 * Wraps the sections in the envelope that the parser takes.
 */
const readSample = () =>
  parseSummaryDocumentReply({
    document: {
      documentId: 'sample',
      revision: '1',
      title: '社区花园春季计划',
      templates: sampleSections,
    },
  });

/** Shows a summary with one section of each kind. */
export function SummaryCardSpecimens() {
  // Passing the function itself parses once, on mount, so later renders hand the card the same
  // object.
  const [document] = useState(readSample);
  return (
    <>
      <Specimens name="SummaryDocumentCard" column="100%">
        <QuotePosterContext value={() => {}}>
          <SampleSummaryCard document={document} />
        </QuotePosterContext>
      </Specimens>
      <Specimens name="SummarySkeleton" column="18rem">
        <SummarySkeleton />
        <SummarySkeleton variant="transcript" />
      </Specimens>
    </>
  );
}
