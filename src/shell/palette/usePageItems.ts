import { useMemo } from 'react';
import { everyPage } from '#routing/pages.ts';
import { appRoutes } from '#routing/paths.ts';
import {
  hasAssistantSettings,
  useAssistantCapabilities,
} from '#features/account/assistant/assistantCapabilities.ts';
import { useTranslation } from '#texts/texts.ts';
import { usePlace } from '../commands/place.ts';
import type { PaletteItem } from './paletteItem.ts';
import { searchWords } from './searchWords.ts';

/** The pages that the palette leads to. */
export function usePageItems(): PaletteItem[] {
  const { t } = useTranslation();
  const { go } = usePlace();
  const withAssistantSettings = hasAssistantSettings(useAssistantCapabilities());
  return useMemo(
    () =>
      everyPage().flatMap(({ path, title, keywords }) =>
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
