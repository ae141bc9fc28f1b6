import type { Page } from '#routing/pages.ts';
import { appRoutes, settingsSections } from '#routing/paths.ts';
import { lazyPage } from '#ui/page/lazyPage.tsx';

const framed = {
  frame: 'app',
  namedByFrame: true,
  without: ['assistant'],
} satisfies Partial<Page>;

/** All settings are one page, which shows the section from the URL. */
const settings = {
  ...framed,
  component: lazyPage('settings', () => import('./SettingsPage.tsx')),
  key: appRoutes.settings,
} satisfies Partial<Page>;

export const settingsPages: Page[] = [
  // If the settings were opened from another tab, the back button leads to that tab instead of the profile.
  { ...settings, path: appRoutes.settings, title: 'settings.title', parent: appRoutes.profile },
  ...settingsSections.map(({ path, titleKey, keywords }): Page => ({
    ...settings,
    path,
    title: titleKey,
    keywords,
    parent: appRoutes.settings,
  })),
  {
    ...framed,
    path: appRoutes.microphoneSettings,
    title: 'microphone.settings',
    component: lazyPage('microphone-settings', () => import('./MicrophoneSettingsPage.tsx')),
    parent: appRoutes.settingsRecording,
  },
  {
    ...framed,
    path: appRoutes.voiceprintDetail,
    title: 'settings.voiceprint',
    component: lazyPage('voiceprint-detail', () => import('./VoiceprintDetailPage.tsx')),
    parent: appRoutes.settingsRecording,
  },
];
