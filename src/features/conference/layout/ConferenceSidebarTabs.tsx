/*
 * Builds the set of tabs from the panels that exist, then feeds the same set to the tab bar and to
 * the panel area. The selected tab belongs to the caller: a click goes out through the callback,
 * and the new value comes back as a prop. One generated id prefix goes to both the bar and the
 * panels.
 */
import { type ReactNode, useId } from 'react';
import { TabPanels } from '#features/live/panes/PaneTabs.tsx';
import { useTranslation } from '#i18n/texts.ts';
import { SegmentedTabs } from '#ui/form/SegmentedTabs.tsx';
import {
  CalendarDaysIcon,
  FileTextIcon,
  type IconComponent,
  ScrollTextIcon,
} from '#ui/icons/icons.ts';
import type { ConferenceSidebarTab } from '../useConferenceSessionTab.ts';

export interface ConferenceSidebarTabsProps {
  summary: ReactNode;
  transcript: ReactNode;
  transcriptLabel: string;
  schedule?: ReactNode;
  value: ConferenceSidebarTab;
  onValueChange: (tab: ConferenceSidebarTab) => void;
}

const icons: Record<ConferenceSidebarTab, IconComponent> = {
  summary: FileTextIcon,
  transcript: ScrollTextIcon,
  schedule: CalendarDaysIcon,
};

/** Shows the summary, the transcript and the programme of a session in tabs. */
export function ConferenceSidebarTabs({
  summary,
  transcript,
  transcriptLabel,
  schedule,
  value,
  onValueChange,
}: ConferenceSidebarTabsProps) {
  const { t } = useTranslation();
  const id = useId();
  const labels = {
    summary: t('detail.summaryTab'),
    transcript: transcriptLabel,
    schedule: t('conference.scheduleTitle'),
  };
  // The order of the keys is the order of the tabs. An empty schedule adds no key and so no tab,
  // while a summary of false keeps its tab.
  const panels = { summary, transcript, ...(schedule && { schedule }) };
  const tabs = Object.keys(panels) as ConferenceSidebarTab[];
  // If the caller asks for the schedule and there is none, the summary is shown without telling
  // the caller.
  const shown = tabs.includes(value) ? value : 'summary';
  return (
    <>
      <SegmentedTabs
        label={t('conference.listTitle')}
        idPrefix={id}
        sizing="content"
        value={shown}
        onChange={onValueChange}
        tabs={tabs.map((tab) => {
          const Icon = icons[tab];
          return {
            value: tab,
            label: (
              <>
                <Icon size={15} />
                {labels[tab]}
              </>
            ),
          };
        })}
      />
      <TabPanels tab={shown} panels={panels} idPrefix={id} />
    </>
  );
}
