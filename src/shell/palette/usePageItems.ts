import { useMemo } from 'react';
import { useNavigate } from 'react-router';
import { appRoutes } from '#routing/paths.ts';
import {
  hasAssistantSettings,
  useAssistantCapabilities,
} from '#features/assistant/settings/assistantCapabilities.ts';
import type { TextKey } from '#texts/keys.ts';
import { useTranslation } from '#texts/texts.ts';
import type { PaletteItem } from './paletteItem.ts';

const pages: [path: string, titleKey: TextKey][] = [
  [appRoutes.record, 'nav.record'],
  [appRoutes.timeline, 'nav.timeline'],
  [appRoutes.schedules, 'schedule.title'],
  [appRoutes.profile, 'nav.profile'],
  [appRoutes.projects, 'projects.title'],
  [appRoutes.knowledge, 'knowledge.title'],
  [appRoutes.growth, 'ui2.exploration.title'],
  [appRoutes.assistantSettings, 'assistant.settings.title'],
];

/** The pages that the palette leads to. */
export function usePageItems(): PaletteItem[] {
  const { t } = useTranslation();
  const navigate = useNavigate();
  const withAssistantSettings = hasAssistantSettings(useAssistantCapabilities());
  return useMemo(
    () =>
      pages
        .filter(([path]) => path !== appRoutes.assistantSettings || withAssistantSettings)
        .map(([path, titleKey]) => ({
          id: `nav:${path}`,
          group: 'navigation',
          title: t(titleKey),
          run: () => void navigate(path),
        })),
    [t, navigate, withAssistantSettings],
  );
}
