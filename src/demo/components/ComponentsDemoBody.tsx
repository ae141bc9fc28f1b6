/*
 * Lays out the component demo page: an aside with the table of contents and two menus, next to a
 * column of demo sections. The card material lives here as state and goes down through
 * DemoCardsContext, so a switch in one section changes it for the others without props in between.
 * The aside stands outside that context.
 */
import { useMemo, useState } from 'react';
import { ThemeMenu } from '#features/skins/themes/ThemeMenu.tsx';
import { LanguageMenu } from '#ui/page/LanguageMenu.tsx';
import { useScrollToHash } from '../useScrollToHash.ts';
import { ContentSection } from './ContentSection.tsx';
import { ControlsSection } from './ControlsSection.tsx';
import { DemoCardsContext, type DemoCardMaterial } from './DemoCardMaterialTabs.tsx';
import { DemoSection } from './DemoSection.tsx';
import { DemoTableOfContents } from './DemoTableOfContents.tsx';
import { FeedbackSection } from './FeedbackSection.tsx';
import { GlassSection } from './GlassSection.tsx';
import { GradientChartsDemo } from './GradientChartsDemo.tsx';
import { MotionSection } from './MotionSection.tsx';
import { RadixSection } from './RadixSection.tsx';
import { SettingsGlassPreview } from './settings/SettingsGlassPreview.tsx';
import { SidebarDemo } from './sidebar/SidebarDemo.tsx';
import { StateOverview } from './states/StateOverview.tsx';

export function ComponentsDemoBody() {
  const [material, setMaterial] = useState<DemoCardMaterial>('solid');
  // The context value is a new object only when the material changes. Without the memo, each
  // render of this component would hand over a fresh object and re-render the consumers of the
  // context. setMaterial can stay out of the dependencies because React keeps state setters
  // stable.
  const cards = useMemo(() => ({ material, setMaterial }), [material]);
  useScrollToHash();

  // On large screens the aside sticks and scrolls on its own, with a height limit of the viewport
  // minus 3rem.
  return (
    <div className="flex flex-col gap-10 lg:flex-row lg:gap-14">
      <aside className="shrink-0 lg:sticky lg:top-6 lg:max-h-[calc(100dvh-3rem)] lg:w-48 lg:self-start lg:overflow-y-auto">
        <DemoTableOfContents />
        <div className="mt-4 flex flex-wrap items-center">
          <ThemeMenu />
          <LanguageMenu />
        </div>
      </aside>
      <div className="grid min-w-0 flex-1 grid-cols-1 gap-16">
        <DemoCardsContext value={cards}>
          <SidebarDemo />
          <DemoSection id="settings">
            <SettingsGlassPreview />
          </DemoSection>
          <GradientChartsDemo />
          <GlassSection />
          <ControlsSection />
          <StateOverview />
          <FeedbackSection />
          <ContentSection />
          <MotionSection />
          <RadixSection />
        </DemoCardsContext>
      </div>
    </div>
  );
}
