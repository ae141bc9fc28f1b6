/*
 * Draws the frame that the settings sections share: a header, a way back to the chat, and tabs
 * above the given content. The tabs keep no selection of their own. Choosing one navigates, and
 * the caller then passes the matching `section` back in.
 */
import type { ReactNode } from 'react';
import { useNavigate } from 'react-router';
import type { AssistantSettingsSection } from '#features/account/capabilities/assistantCapabilities.ts';
import { useTranslation } from '#i18n/texts.ts';
import { appRoutes } from '#routing/paths.ts';
import { SegmentedTabs } from '#ui/form/SegmentedTabs.tsx';
import { BackLink } from '#ui/page/BackLink.tsx';
import { PageFrame } from '#ui/page/PageFrame.tsx';
import { PageHeader } from '#ui/page/PageHeader.tsx';

interface AssistantSettingsShellProps {
  /**
   * Undefined while the capabilities are still loading, which hides the tabs.
   */
  section?: AssistantSettingsSection;
  /**
   * Tabs appear only from two sections on, since a single one leaves nothing to switch to.
   */
  sections: AssistantSettingsSection[];
  children: ReactNode;
}

export function AssistantSettingsShell({
  section,
  sections,
  children,
}: AssistantSettingsShellProps) {
  const { t } = useTranslation();
  // Tabs navigate with `replace`, so the back button leaves the settings instead of stepping
  // through the tabs visited before.
  const navigate = useNavigate();
  const title = t('assistant.settings.title');
  return (
    <PageFrame>
      <PageHeader
        title={title}
        description={t('assistant.settings.description')}
        breadcrumb={[{ label: t('ui2.shell.sidebar.assistant'), to: appRoutes.chat }]}
        leading={<BackLink to={appRoutes.chat} label={t('assistant.settings.back')} />}
      />
      {section && sections.length > 1 && (
        <SegmentedTabs
          sizing="content"
          label={title}
          value={section}
          tabs={sections.map((value) => ({
            value,
            label: t(`assistant.settings.tabs.${value}`),
          }))}
          onChange={(name) =>
            void navigate(appRoutes.assistantSettingsSection(name), { replace: true })
          }
        />
      )}
      {children}
    </PageFrame>
  );
}
