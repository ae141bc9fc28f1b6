import { usePageTitle } from '#ui/page/usePageTitle.ts';
import { SummaryCardsOverview } from './summary/SummaryCardsOverview.tsx';

/** Shows all kinds of summaries with sample data. */
export default function SummaryCardsDemoPage() {
  usePageTitle('纪要卡片总览');
  return <SummaryCardsOverview />;
}
