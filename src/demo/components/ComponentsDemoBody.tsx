import { useMemo, useState } from 'react';
import { Button } from '#ui/base/Button.tsx';
import { SmartphoneIcon } from '#ui/icons/icons.ts';
import { LanguageMenu } from '#ui/page/LanguageMenu.tsx';
import { ThemeMenu } from '#features/skins/themes/ThemeMenu.tsx';
import { useScrollToHash } from '../useScrollToHash.ts';
import { ContentSection } from './ContentSection.tsx';
import { FeedbackSection } from './FeedbackSection.tsx';
import { GlassSection } from './GlassSection.tsx';
import { GradientChartsDemo } from './GradientChartsDemo.tsx';
import { MotionSection } from './MotionSection.tsx';
import { RadixSection } from './RadixSection.tsx';
import { SettingsSection } from './SettingsSection.tsx';
import { SidebarDemo } from './sidebar/SidebarDemo.tsx';
import { StateOverview } from './states/StateOverview.tsx';
import { ControlsSection } from './ControlsSection.tsx';
import { DemoCardsContext, type DemoCardMaterial } from './DemoCardMaterialTabs.tsx';
import { DemoTableOfContents } from './DemoTableOfContents.tsx';

/** Whether this page runs in the iframe that shows it as a preview for phones. */
const isInPhone = window !== window.top;

const phoneFrame = 'phone';

export function ComponentsDemoBody() {
  const [material, setMaterial] = useState<DemoCardMaterial>('solid');
  const cards = useMemo(() => ({ material, setMaterial }), [material]);
  const [onPhone, setOnPhone] = useState(false);
  useScrollToHash();

  return (
    <div className="flex flex-col gap-10 lg:flex-row lg:gap-14">
      <aside className="shrink-0 lg:sticky lg:top-6 lg:max-h-[calc(100dvh-3rem)] lg:w-48 lg:self-start lg:overflow-y-auto">
        <DemoTableOfContents frame={onPhone ? phoneFrame : undefined} />
        <div className="mt-4 flex flex-wrap items-center">
          <ThemeMenu />
          <LanguageMenu />
          {!isInPhone && (
            <Button
              variant={onPhone ? 'secondary' : 'ghost'}
              size="sm"
              aria-pressed={onPhone}
              className="max-lg:hidden"
              onClick={() => setOnPhone(!onPhone)}
            >
              <SmartphoneIcon size={16} />
              手机宽度
            </Button>
          )}
        </div>
      </aside>
      {onPhone ? (
        <iframe
          title="手机宽度"
          name={phoneFrame}
          src={window.location.href}
          className="sticky top-6 h-[min(844px,calc(100dvh-3rem))] w-[390px] shrink-0 rounded-xl border border-line shadow-lg"
        />
      ) : (
        <div className="grid min-w-0 flex-1 grid-cols-1 gap-16">
          <DemoCardsContext value={cards}>
            <SidebarDemo />
            <SettingsSection />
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
      )}
    </div>
  );
}
