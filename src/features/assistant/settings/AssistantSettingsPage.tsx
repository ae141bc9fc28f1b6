/*
 * Turns the optional section name in the address into one settings tab or a redirect. An unknown
 * name is sent away first, then the page waits until the capabilities are known, and only after
 * that does it look the section up among those visible to this user. The shell draws the frame
 * around the waiting state as well as around the tab.
 */
import { Navigate, useParams } from 'react-router';
import {
  assistantSettingsSections,
  useAssistantCapabilities,
  visibleSettingsSections,
} from '#features/account/capabilities/assistantCapabilities.ts';
import { useAssistantCapabilityStore } from '#features/account/capabilities/capabilityStore.ts';
import { appRoutes } from '#routing/paths.ts';
import { LoadFailedView } from '#ui/status/LoadFailedView.tsx';
import { Skeleton } from '#ui/status/Skeleton.tsx';
import { AssistantSettingsShell } from './AssistantSettingsShell.tsx';
import { ConnectorsTab } from './connectors/ConnectorsTab.tsx';
import { MemoryTab } from './memory/MemoryTab.tsx';
import { RoutinesTab } from './routines/RoutinesTab.tsx';
import { SkillsTab } from './skills/SkillsTab.tsx';

/**
 * The page reads `tabs[shown]` without a fallback, so a new section needs its entry here too.
 */
const tabs = {
  routines: RoutinesTab,
  skills: SkillsTab,
  memory: MemoryTab,
  connectors: ConnectorsTab,
};

/** Shows the assistant's settings: routines, skills, memory and connected services. */
export default function AssistantSettingsPage() {
  const { section: requestedSection } = useParams();
  const { known, ...capabilities } = useAssistantCapabilities();
  const status = useAssistantCapabilityStore((store) => store.status);
  const load = useAssistantCapabilityStore((store) => store.load);
  // A missing name is valid and later stands for the first visible section.
  const isSection =
    requestedSection === undefined ||
    assistantSettingsSections.some((name) => name === requestedSection);
  // `replace` keeps the unknown address out of the history, so going back doesn't lead into the
  // redirect again.
  if (!isSection) return <Navigate to={appRoutes.assistantSettings} replace />;

  // Deciding on visibility before the capabilities are known could redirect a user away from a
  // section that they do have.
  if (!known)
    return (
      <AssistantSettingsShell sections={[]}>
        {status === 'failed' ? (
          <LoadFailedView onRetry={() => load(true)} />
        ) : (
          <Skeleton variant="rows" rows={4} />
        )}
      </AssistantSettingsShell>
    );

  const sections = visibleSettingsSections(capabilities);
  const shown =
    requestedSection === undefined
      ? sections[0]
      : sections.find((name) => name === requestedSection);
  // Reached if no section is visible, or if the requested one exists but isn't visible: `skills`
  // with only `['routines']` visible finds nothing and leads to the chat.
  if (!shown) return <Navigate to={appRoutes.chat} replace />;
  const Tab = tabs[shown];
  return (
    <AssistantSettingsShell section={shown} sections={sections}>
      <Tab />
    </AssistantSettingsShell>
  );
}
