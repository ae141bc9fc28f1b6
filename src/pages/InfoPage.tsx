/*
 * Shows the shared not-built page under the info title.
 */
import '#unbuilt.ts';
import { NotBuiltPage } from '#ui/page/NotBuiltPage.tsx';

export default function InfoPage() {
  return <NotBuiltPage titleKey="info.heroTitle" />;
}
