/*
 * Shows the shared not-built page under the settings title.
 */
import '#unbuilt.ts';
import { NotBuiltPage } from '#ui/page/NotBuiltPage.tsx';

export default function SettingsPage() {
  return <NotBuiltPage titleKey="settings.title" />;
}
