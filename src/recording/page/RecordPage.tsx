/*
 * Renders the not-built page under the title of the record tab.
 */
import '#unbuilt.ts';
import { NotBuiltPage } from '#ui/page/NotBuiltPage.tsx';

export default function RecordPage() {
  return <NotBuiltPage titleKey="nav.record" />;
}
