import { useState } from 'react';
import { appRoutes, isWithin } from '#routing/paths.ts';
import { tabForPath } from './backTargets.ts';

export const isSettingsPath = (path: string): boolean => isWithin(path, appRoutes.settings);

/** The tab of the page, and the one from which the user came to the settings and will go back to. */
export function useTabMemory(path: string) {
  const [settingsParentTab, remember] = useState(() => tabForPath(path) ?? appRoutes.profile);
  const activeTab = tabForPath(path, settingsParentTab);
  if (activeTab && activeTab !== settingsParentTab && !isSettingsPath(path)) remember(activeTab);
  return { activeTab, settingsParentTab };
}
