/*
 * Listens to tab navigations and shows a toast for the new tab, but renders nothing itself. Each
 * navigation passes a series of checks, and the first that fails ends it without a hint.
 */
import { useEffect } from 'react';
import { isRecordingUnderWay } from '#features/recorderState/phase.ts';
import { useRecorderStore } from '#features/recorderState/recorderStore.ts';
import { styleCatalog } from '#features/skins/themes/styleCatalog.ts';
import type { TextKey } from '#i18n/keys.ts';
import { useTranslation } from '#i18n/texts.ts';
import { useCurrentPath } from '#routing/navigation.ts';
import { useToast } from '#ui/toast/useToast.ts';
import { navItems } from '../sidebar/classic/navItems.ts';
import { tabForPath } from './backTargets.ts';
import { useTabMemory } from './tabMemory.ts';
import { onTabNavigation } from './tabNavigation.ts';

/** Shows a hint when the user changes the tab, if the chosen theme has a companion that gives hints. */
export function TabHints() {
  const { t } = useTranslation();
  const showToast = useToast();
  const { activeTab } = useTabMemory(useCurrentPath());
  // The effect subscribes again when `activeTab` changes, because the listener would otherwise
  // compare with an old tab.
  useEffect(
    () =>
      onTabNavigation(({ from, to }) => {
        // The companion and the recorder are read during the navigation, so their changes need no
        // new subscription.
        const companion = document.documentElement.dataset.ui2Companion;
        const hints = companion && styleCatalog.findOption('companion', companion)?.tabHints;
        const tab = navItems.find((item) => item.to === to);
        // The remembered tab takes precedence over the one derived from `from`, and choosing it
        // again gives no hint.
        if (!hints || !tab || tab.to === (activeTab ?? tabForPath(from))) return;
        if (isRecordingUnderWay(useRecorderStore.getState())) return;
        showToast(t(`${hints}.${tab.key}` as TextKey), 'info', { className: 'vl-toast--hint' });
      }),
    [activeTab, t, showToast],
  );
  return null;
}
