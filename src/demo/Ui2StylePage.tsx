/*
 * Shows the "not built" page with the title `ui2.style.title`.
 */
import '#unbuilt.ts';
import { NotBuiltPage } from '#ui/page/NotBuiltPage.tsx';

export default function Ui2StylePage() {
  return <NotBuiltPage titleKey="ui2.style.title" />;
}
