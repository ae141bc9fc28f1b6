/*
 * Renders the not-built placeholder page, passing just a title key.
 */
import '#base/unbuilt.ts';
import { NotBuiltPage } from '#ui/page/NotBuiltPage.tsx';

export default function RecentSharesPage() {
  return <NotBuiltPage titleKey="ui2.miniProgram.recents.title" />;
}
