/*
 * Shows the profile as a row of tabs with one panel for each tab. The parent owns the chosen tab:
 * it comes in through `tab`, marks the active trigger and selects the panel, and a click goes back
 * out through `onTab`. The first panel shows the children, and the others bring their own content.
 */
import { type ReactNode, useState } from 'react';
import { PeopleSection } from '#features/people/PeopleSection.tsx';
import { useTranslation } from '#i18n/texts.ts';
import { Tabs } from '#ui/base/Tabs.tsx';
import { ShownPart } from '#ui/sheet/shownPart.ts';
import { type OpenedActions, ProfileActionsTab } from '../actions/ProfileActionsTab.tsx';
import { ProfileInsightsSection } from '../insights/ProfileInsightsSection.tsx';
import { ProfileTabStrip } from './ProfileTabStrip.tsx';
import { StickyProfileTabsBar } from './StickyProfileTabsBar.tsx';
import { type ProfileTab, profileTabs } from './useProfileTab.ts';

interface PanelProps {
  tab: ProfileTab;
  /** Keeps the content mounted while another tab is shown. */
  keepMounted?: boolean;
  children: ReactNode;
}

/**
 * Passes `keepMounted` and the children on to the content element, so a panel without
 * `keepMounted` loses its local state when another tab is shown.
 */
const Panel = ({ tab, ...panel }: PanelProps) => (
  <Tabs.Content value={tab} className="vl-profile-panel" {...panel} />
);

/** Create these elements only once, so that React doesn't render them again whenever the tab changes. */
const people = <PeopleSection />;
const insights = <ProfileInsightsSection />;

interface ProfileTabsProps {
  tab: ProfileTab;
  onTab: (tab: ProfileTab) => void;
  /** The content of the first tab. */
  children: ReactNode;
}

export function ProfileTabs({ tab, onTab, children }: ProfileTabsProps) {
  const { t } = useTranslation();
  // This state lives above the panels because the actions panel isn't kept mounted. Inside that
  // panel, it would start again at `completedTodos: false` after each visit to another tab.
  const [opened, setOpened] = useState<OpenedActions>({ completedTodos: false });
  // Each label is built from the tab's value, except for `facts`, which has a key of its own. A
  // new tab therefore needs a text under `profile.tabs`.
  return (
    <Tabs.Root
      value={tab}
      onValueChange={(chosen) => onTab(chosen as ProfileTab)}
      className="contents"
    >
      <StickyProfileTabsBar>
        <ProfileTabStrip
          label={t('profile.title')}
          tabs={profileTabs.map((value) => ({
            value,
            label: t(value === 'facts' ? 'profile.moreProfile' : `profile.tabs.${value}`),
          }))}
          active={tab}
          indicatorId="profile-tab-indicator"
        />
      </StickyProfileTabsBar>
      <ShownPart value={tab}>
        <Panel tab="activity">{children}</Panel>
        <Panel tab="actions">
          <ProfileActionsTab opened={opened} onOpened={setOpened} />
        </Panel>
        <Panel tab="people" keepMounted>
          {people}
        </Panel>
        <Panel tab="facts" keepMounted>
          {insights}
        </Panel>
      </ShownPart>
    </Tabs.Root>
  );
}
