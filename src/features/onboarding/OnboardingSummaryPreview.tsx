/*
 * Renders a demo document, built from fixed arguments, in a framed card. The heading is there for
 * screen readers only, so that the card has a title in the page's outline.
 */
import { SampleSummaryCard } from '#features/summary/card/SampleSummaryCard.tsx';
import { buildSummaryStyleDemo } from '#features/summary/summaryStyleDemo.ts';
import { useOnboardingCopy } from './useOnboardingCopy.ts';

/** Shows a sample summary to a new user. */
export function OnboardingSummaryPreview() {
  const { stages } = useOnboardingCopy();
  return (
    <div className="rounded-lg border border-line bg-panel p-5 shadow-md">
      <h2 className="sr-only">{stages.summary}</h2>
      <SampleSummaryCard document={buildSummaryStyleDemo('standard', 'welcomeSummary')} />
    </div>
  );
}
