/*
 * Shows a sample summary card whose tasks can be ticked off. The demo document is built anew on
 * each render and passed through ticked, so a tick has to be kept by useSampleTasks, not in the
 * document.
 */
import { SummaryDocumentCard } from '#summary/card/SummaryDocumentCard.tsx';
import { buildSummaryStyleDemo } from '#summary/summaryStyleDemo.ts';
import { useSampleTasks } from '#summary/useSampleTasks.ts';
import { useTranslation } from '#ui/i18n/texts.ts';

/** The summary of a conversation that never was. */
export function OnboardingSummaryPreview() {
  useTranslation();
  const { ticked, tick } = useSampleTasks();
  return (
    <div className="rounded-lg border border-line bg-panel p-5 shadow-md">
      <SummaryDocumentCard
        document={ticked(buildSummaryStyleDemo('standard', 'welcomeSummary'))}
        animateEntrance={false}
        onTaskStatusChange={tick}
      />
    </div>
  );
}
