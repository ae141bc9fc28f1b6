/*
 * Turns the shared navItems list into tabs for a glass tab bar, with the target path as each tab's
 * value. The caller decides which tab is active and when the bar is hidden, and a choice goes
 * through useTabNavigation. The recorder store adds a recording mark to the record tab.
 */
import { createPortal } from 'react-dom';
import { isRecording } from '#features/recorderState/phase.ts';
import { useRecorderStore } from '#features/recorderState/recorderStore.ts';
import { useIsMiniProgram } from '#hosts/miniProgram.ts';
import { useTranslation } from '#i18n/texts.ts';
import { preloadPage } from '#routing/pages.ts';
import { LiquidTabBar } from '#ui/glass/LiquidTabBar.tsx';
import { NavIcon } from '../sidebar/classic/NavIcon.tsx';
import { navItems } from '../sidebar/classic/navItems.ts';
import { useTabNavigation } from './tabNavigation.ts';

/** Shows the main tabs at the bottom of a phone's screen. */
export function BottomTabs({ activeTab, hidden }: { activeTab: string; hidden: boolean }) {
  const { t } = useTranslation();
  const goToTab = useTabNavigation();
  const isRunning = useRecorderStore(isRecording);
  const tabs = navItems.map(({ key, to, labelKey, icon: Icon }) => {
    const label = t(labelKey);
    const recording = key === 'record' && isRunning;
    return {
      value: to,
      label,
      ariaLabel: recording ? t('nav.recordingLabel', { label }) : undefined,
      iconContent: (
        <NavIcon item={key} active={to === activeTab} variant="mobile" recording={recording}>
          <Icon size={20} strokeWidth={1.7} />
        </NavIcon>
      ),
      // Starts loading the page ahead of the navigation in onChange, which doesn't wait for it.
      onIntent: () => void preloadPage(to),
    };
  });
  // Rendered into the body, so that no transformed or clipping ancestor can shift or cut the fixed
  // bar. When hidden, it stays mounted, but inert blocks focus and clicks.
  return createPortal(
    <div
      inert={hidden}
      data-mini-program={useIsMiniProgram() || undefined}
      className="vl-bottom-tabs fixed inset-x-4 bottom-[calc(env(safe-area-inset-bottom)+12px)] z-40 transition-opacity inert:invisible inert:opacity-0 md:hidden"
    >
      <LiquidTabBar
        label="Vorlane"
        tabs={tabs}
        value={activeTab}
        onChange={(to) => void goToTab(to)}
      />
    </div>,
    document.body,
  );
}
