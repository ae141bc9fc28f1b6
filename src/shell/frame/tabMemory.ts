import { useState } from 'react';
import { appRoutes, isWithin } from '#routing/paths.ts';
import { tabForPath } from './backTargets.ts';

export const isSettingsPath = (path: string): boolean => isWithin(path, appRoutes.settings);

/** Returns the tab that the page belongs to, and the tab to which the back button of the settings leads. */
export function useTabMemory(path: string) {
  const [settingsParentTab, remember] = useState(() => tabForPath(path) ?? appRoutes.profile);
  const activeTab = tabForPath(path, settingsParentTab);
  if (activeTab && activeTab !== settingsParentTab && !isSettingsPath(path)) remember(activeTab);
  return { activeTab, settingsParentTab };
}
