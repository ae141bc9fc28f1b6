import type { SummaryDocument } from '#records/summary/records.ts';
import { ClampedMarkdown } from '../text/ClampedMarkdown.tsx';
import { LineClampText } from '../text/LineClampText.tsx';
import { SpokenText } from '../text/SpokenText.tsx';

interface SummaryIntroProps {
  /** Shown for its title. */
  document?: SummaryDocument;
  lead: string;
  /** The lead is all that there is. */
  isWhole: boolean;
}

/** What a summary is called, and its first words. */
export const SummaryIntro = ({ document, lead, isWhole }: SummaryIntroProps) => (
  <header className="vl-final-summary-intro">
    {document && (
      <h2>
        <SpokenText of={document} field="title" />
      </h2>
    )}
    {lead && (isWhole ? <ClampedMarkdown text={lead} lines={12} /> : <LineClampText text={lead} />)}
  </header>
);
