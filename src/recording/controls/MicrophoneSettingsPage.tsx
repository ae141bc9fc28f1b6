import '#unbuilt.ts';
import { NotBuiltPage } from '#ui/page/NotBuiltPage.tsx';

export default function MicrophoneSettingsPage() {
  return <NotBuiltPage titleKey="microphone.settings" />;
}
