/*
 * Groups the controls for skins and themes with two layout demos below them. It passes no state
 * between them; the only choices made here are the widths and props of the specimens.
 */
import { ThemeMenu } from '#features/skins/themes/ThemeMenu.tsx';
import { ThemeSection } from '#features/skins/themes/ThemeSection.tsx';
import { useTranslation } from '#i18n/texts.ts';
import { SkinsEntryRow } from '#shell/sidebar/classic/SkinsEntryRow.tsx';
import { PageLayoutsDemo } from './PageLayoutsDemo.tsx';
import { Specimens } from './Specimens.tsx';
import { TimelineSelectionDemo } from './TimelineSelectionDemo.tsx';

/** Shows the theme controls, which change the whole application, and samples of page layouts. */
export function DemoControls() {
  const { t } = useTranslation();
  // SkinsEntryRow appears twice, in a 12rem box and, collapsed, in a 2.75rem box, so both forms
  // can be compared. The fieldset needs min-w-0 because browsers give a fieldset a minimum width
  // of its content, which would keep it from shrinking on narrow screens.
  return (
    <div className="grid grid-cols-1 gap-10">
      <Specimens name="SkinsEntryRow, ThemeMenu">
        <fieldset
          aria-label={t('ui2.skins.entry')}
          className="flex max-w-full min-w-0 flex-wrap items-center gap-4"
        >
          <div className="w-48 max-w-full">
            <SkinsEntryRow />
          </div>
          <div className="w-11">
            <SkinsEntryRow collapsed />
          </div>
          <ThemeMenu iconOnly />
        </fieldset>
      </Specimens>
      <ThemeSection />
      <PageLayoutsDemo />
      <TimelineSelectionDemo />
    </div>
  );
}
