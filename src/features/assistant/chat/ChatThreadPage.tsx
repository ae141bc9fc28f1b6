import '#base/unbuilt.ts';
import { NotBuiltPage } from '#ui/page/NotBuiltPage.tsx';

export default function ChatThreadPage() {
  return <NotBuiltPage titleKey="nav.chat" />;
}
