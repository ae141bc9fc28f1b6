import { usePageTitle } from '#ui/page/usePageTitle.ts';
import { ComponentChannelScope } from './components/componentChannel.tsx';
import { SummaryCardsOverview } from './summary/SummaryCardsOverview.tsx';

/** All that a summary can look like. */
export default function SummaryCardsDemoPage() {
  usePageTitle('纪要卡片总览');
  return (
    <ComponentChannelScope>
      <SummaryCardsOverview />
    </ComponentChannelScope>
  );
}
