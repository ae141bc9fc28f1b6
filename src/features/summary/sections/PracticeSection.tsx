import { SummarySectionShell } from '../card/SummarySectionShell.tsx';
import { EvidenceBlock } from '../evidence/EvidenceBlock.tsx';
import type { SummarySection } from '#records/summary/records.ts';
import { DividedList } from '../text/DividedList.tsx';
import { PracticeItem } from './PracticeItem.tsx';

export const PracticeSection = ({ section }: { section: SummarySection<'practice'> }) => (
  <SummarySectionShell section={section} count={section.items.length}>
    <DividedList>
      {section.items.map((item) => (
        <EvidenceBlock key={item.id} sources={item.sources}>
          <PracticeItem item={item} />
        </EvidenceBlock>
      ))}
    </DividedList>
  </SummarySectionShell>
);
