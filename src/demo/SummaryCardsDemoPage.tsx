import { usePageTitle } from '#ui/page/usePageTitle.ts';
import { SummaryCardsOverview } from './summary/SummaryCardsOverview.tsx';

/** All that a summary can look like. */
export default function SummaryCardsDemoPage() {
  usePageTitle('纪要卡片总览');
  return <SummaryCardsOverview />;
}
