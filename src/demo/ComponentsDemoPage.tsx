/*
 * Shows the demo controls above the component samples. The title is fixed Chinese text rather than
 * a translated one, so the heading carries its own `lang` for screen readers.
 */
import { usePageTitle } from '#ui/page/usePageTitle.ts';
import { ComponentsDemoBody } from './components/ComponentsDemoBody.tsx';
import { DemoControls } from './components/DemoControls.tsx';

const title = '组件与材质';

/** Shows every component of the interface in all its states. */
export default function ComponentsDemoPage() {
  usePageTitle(title);
  return (
    <main className="mx-auto grid max-w-7xl grid-cols-1 gap-16 px-(--vl-ui2-gutter) py-8 sm:px-(--vl-ui2-page)">
      <h1 lang="zh-CN" className="-mb-8 text-3xl font-semibold">
        {title}
      </h1>
      <DemoControls />
      <ComponentsDemoBody />
    </main>
  );
}
