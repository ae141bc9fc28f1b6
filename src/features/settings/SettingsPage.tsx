/*
 * Picks a settings section from the URL and shows it together with the list of sections. The path
 * and the screen width decide whether this is the home view with the list on top, which section is
 * visible and where its title appears. The panels are all rendered on every pass and differ only
 * in the hidden attribute, so moving between sections changes what is visible, not what is
 * mounted.
 */
import { useEffect, useId, useRef } from 'react';
import { useTranslation } from '#i18n/texts.ts';
import { useCurrentPath } from '#routing/navigation.ts';
import { appRoutes, settingsSections } from '#routing/paths.ts';
import { cn } from '#ui/base/cn.ts';
import { useMediaQuery } from '#ui/environment/mediaQuery.ts';
import { scrollParentOf } from '#ui/list/scrollParentOf.ts';
import { useNamedByFrame, useFrameContext } from '#ui/page/frameContext.ts';
import { PageFrame } from '#ui/page/PageFrame.tsx';
import { PageHeader } from '#ui/page/PageHeader.tsx';
import { ShownPart } from '#ui/sheet/shownPart.ts';
import { AccountPanel } from './account/AccountPanel.tsx';
import { AboutPanel } from './sections/AboutPanel.tsx';
import { AppearancePanel } from './sections/AppearancePanel.tsx';
import { DevicesPanel } from './sections/DevicesPanel.tsx';
import { RecordingPanel } from './sections/RecordingPanel.tsx';
import { SettingsColumns } from './SettingsColumns.tsx';

/**
 * Looked up by section id during rendering, so each id in settingsSections needs an entry here.
 * React cannot render an undefined Panel.
 */
const panels = {
  account: AccountPanel,
  appearance: AppearancePanel,
  recording: RecordingPanel,
  devices: DevicesPanel,
  about: AboutPanel,
};

/** Shows one section of the settings. The others are hidden, but stay mounted to keep their loaded data. */
export default function SettingsPage() {
  const { t } = useTranslation();
  const path = useCurrentPath();
  const headingId = useId();
  const content = useRef<HTMLElement>(null);
  const { inWorkspace: framed } = useFrameContext();
  const namedByFrame = useNamedByFrame();
  const oneColumn = !useMediaQuery('(min-width: 64rem)');
  // Without a section in the URL, the first one is shown. A narrow screen shows the list of sections above it.
  const home = oneColumn && path === appRoutes.settings;
  // A path that matches no section also lands on the first entry, so section is defined as long as
  // the list is not empty.
  const section = settingsSections.find((each) => each.path === path) ?? settingsSections[0];
  const title = t(section.titleKey);
  // Puts the section's title in the page header, with a breadcrumb back to the settings. The home
  // view keeps the general title.
  const namedAbove = framed && !home;
  // When true, the h2 is hidden from view but not removed, because aria-labelledby on the section
  // points to its id.
  const headed = !home && (framed || namedByFrame);

  // The sections share one scroll container, so without this a new section would open at the
  // scroll position of the last one. The ref is set by the time an effect runs. The void makes the
  // effect return nothing, since React takes a returned value for a cleanup function.
  useEffect(() => void scrollParentOf(content.current!)?.scrollTo(0, 0), [path]);

  return (
    <PageFrame width="wide">
      <PageHeader
        title={namedAbove ? title : t('settings.title')}
        breadcrumb={namedAbove ? [{ label: t('settings.title'), to: appRoutes.settings }] : []}
        className={cn(namedByFrame && 'sr-only')}
      />
      <SettingsColumns home={home} activePath={home ? undefined : section.path}>
        <section ref={content} aria-labelledby={headingId} className="min-w-0">
          <h2
            id={headingId}
            className={headed ? 'sr-only' : 'mb-4 text-lg font-semibold lg:mt-1.5'}
          >
            {title}
          </h2>
          <ShownPart value={path}>
            {settingsSections.map(({ id }) => {
              const Panel = panels[id];
              return (
                <div key={id} hidden={id !== section.id} className="grid gap-8">
                  <Panel />
                </div>
              );
            })}
          </ShownPart>
        </section>
      </SettingsColumns>
    </PageFrame>
  );
}
