/*
 * Turns the app's pages, plus one tab of the profile, into palette items that navigate when run. A
 * page appears only if it has both a title and keywords, and the assistant's settings also need
 * the matching capability.
 */
import { useMemo } from 'react';
import { everyPage, type Page } from '#routing/pages.ts';
import { appRoutes } from '#routing/paths.ts';
import {
  hasAssistantSettings,
  useAssistantCapabilities,
} from '#features/account/assistant/assistantCapabilities.ts';
import { useTranslation } from '#texts/texts.ts';
import { usePlace } from '../commands/place.ts';
import type { PaletteItem } from './paletteItem.ts';
import { searchWords } from './searchWords.ts';

/** Not a page of their own, but what many look for. */
const todos = {
  path: `${appRoutes.profile}?tab=actions`,
  title: 'profile.tabs.actions',
  keywords: ['to-do', 'goals'],
} satisfies Partial<Page>;

/** The pages that the palette leads to. */
export function usePageItems(): PaletteItem[] {
  const { t } = useTranslation();
  const { go } = usePlace();
  const withAssistantSettings = hasAssistantSettings(useAssistantCapabilities());
  // Returning an empty array makes flatMap drop a page. The others keep their order, with the
  // extra tab last.
  return useMemo(
    () =>
      [...everyPage(), todos].flatMap(({ path, title, keywords }) =>
        title && keywords && (path !== appRoutes.assistantSettings || withAssistantSettings)
          ? {
              id: `nav:${path}`,
              group: 'navigation',
              title: t(title),
              keywords: searchWords(t, keywords),
              run: () => void go(path),
            }
          : [],
      ),
    [t, go, withAssistantSettings],
  );
}
