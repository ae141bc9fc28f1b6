import { SampleSummaryCard } from '#features/summary/card/SampleSummaryCard.tsx';
import { buildSummaryStyleDemo } from '#features/summary/summaryStyleDemo.ts';
import { useTranslation } from '#texts/texts.ts';

/** Shows a new user what becomes of a conversation. */
export function OnboardingSummaryPreview() {
  useTranslation();
  return (
    <div className="rounded-lg border border-line bg-panel p-5 shadow-md">
      <SampleSummaryCard document={buildSummaryStyleDemo('standard', 'welcomeSummary')} />
    </div>
  );
}
