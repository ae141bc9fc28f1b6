import '#unbuilt.ts';
import { NotBuiltPage } from '#ui/page/NotBuiltPage.tsx';

export default function VoiceprintDetailPage() {
  return <NotBuiltPage titleKey="settings.voiceprint" />;
}
