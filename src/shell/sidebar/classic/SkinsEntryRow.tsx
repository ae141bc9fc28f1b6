/*
 * Draws a secondary sidebar row around a link to the appearance settings, and drops the visible
 * text while the sidebar is collapsed.
 */
import { useTranslation } from '#i18n/texts.ts';
import { appRoutes } from '#routing/paths.ts';
import { PaletteIcon } from '#ui/icons/icons.ts';
import { TabLink } from '../../frame/TabLink.tsx';
import { SidebarItem } from './SidebarItem.tsx';

export interface SkinsEntryRowProps {
  collapsed?: boolean;
}

/** Links to the appearance settings. */
export function SkinsEntryRow({ collapsed = false }: SkinsEntryRowProps) {
  const { t } = useTranslation();
  // The link also gets this text as its `aria-label`, because the icon alone would leave it
  // without a name.
  const label = t('ui2.skins.entry');
  return (
    <SidebarItem asChild secondary collapsed={collapsed} label={label}>
      <TabLink to={appRoutes.settingsAppearance} aria-label={label}>
        <PaletteIcon size={16} strokeWidth={1.7} />
        {!collapsed && label}
      </TabLink>
    </SidebarItem>
  );
}
