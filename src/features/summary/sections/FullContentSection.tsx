/*
 * Puts the body of the full content section into the shared section frame, passing the same record
 * to both.
 */
import type { SummarySection } from '#models/summary/records.ts';
import { SummarySectionShell } from '../card/SummarySectionShell.tsx';
import { FullContentBody } from './FullContentBody.tsx';

export const FullContentSection = ({ section }: { section: SummarySection<'full_content'> }) => (
  <SummarySectionShell section={section}>
    <FullContentBody section={section} />
  </SummarySectionShell>
);
